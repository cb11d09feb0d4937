import { customerRoutes } from './customers';
import { fieldWorkRoutes } from './field-work';
import { createApi, type Services } from './frame';
import { jobRoutes } from './jobs';
import { lookupRoutes } from './lookup';
import { sessionRoutes } from './session';

/** The service's own API. A new area adds its routes here. */
export const openApi = (services: Services) =>
  createApi(services, [
    ...sessionRoutes,
    ...lookupRoutes,
    ...jobRoutes,
    ...fieldWorkRoutes,
    ...customerRoutes,
  ]);
