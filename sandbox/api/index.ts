import { attachmentRoutes } from './attachments';
import { bundleRoutes } from './bundles';
import { catalogueRoutes } from './catalogue';
import { checklistRoutes } from './checklists';
import { customerRoutes } from './customers';
import { equipmentRoutes } from './equipment';
import { expenseRoutes } from './expenses';
import { fieldWorkRoutes } from './field-work';
import { createApi, type Services } from './frame';
import { jobRoutes } from './jobs';
import { lookupRoutes } from './lookup';
import { milestoneRoutes } from './milestones';
import { photoRoutes } from './photos';
import { safetyFormRoutes } from './safety-forms';
import { sessionRoutes } from './session';
import { stickerRoutes } from './stickers';
import { subcontractorRoutes } from './subcontractors';
import { timeRoutes } from './time';
import { usageRoutes } from './usage';

/** The service's own API. A new area adds its routes here. */
export const openApi = (services: Services) =>
  createApi(services, [
    ...sessionRoutes,
    ...lookupRoutes,
    ...jobRoutes,
    ...fieldWorkRoutes,
    ...checklistRoutes,
    ...safetyFormRoutes,
    ...photoRoutes,
    ...attachmentRoutes,
    ...usageRoutes,
    ...timeRoutes,
    ...expenseRoutes,
    ...equipmentRoutes,
    ...milestoneRoutes,
    ...subcontractorRoutes,
    ...customerRoutes,
    ...catalogueRoutes,
    ...stickerRoutes,
    ...bundleRoutes,
  ]);
