import { accountRoutes } from './account';
import { accountingRoutes } from './accounting';
import { activityRoutes } from './activity';
import { agreementRoutes } from './agreements';
import { attachmentRoutes } from './attachments';
import { bundleRoutes } from './bundles';
import { businessExpenseRoutes } from './business-expenses';
import { catalogueRoutes } from './catalogue';
import { chatRoutes } from './chat';
import { checklistRoutes } from './checklists';
import { customerEquipmentRoutes } from './customer-equipment';
import { customerMessageRoutes } from './customer-messages';
import { customerRoutes } from './customers';
import { dashboardRoutes } from './dashboard';
import { dispatchRoutes } from './dispatch';
import { drivingOrderRoutes } from './driving-order';
import { emailRoutes } from './email';
import { equipmentRoutes } from './equipment';
import { estimateTemplateRoutes } from './estimate-templates';
import { estimateRoutes } from './estimates';
import { expenseRoutes } from './expenses';
import { fieldWorkRoutes } from './field-work';
import { createApi, type Services } from './frame';
import { invoiceRoutes } from './invoices';
import { jobRoutes } from './jobs';
import { ledgerRoutes } from './ledger';
import { locationRoutes } from './location';
import { lookupRoutes } from './lookup';
import { maintenancePlanRoutes } from './maintenance-plans';
import { milestoneRoutes } from './milestones';
import { photoRoutes } from './photos';
import { purchasingRoutes } from './purchasing';
import { readerPaymentRoutes } from './reader-payments';
import { requestRoutes } from './requests';
import { safetyFormRoutes } from './safety-forms';
import { sessionRoutes } from './session';
import { settingsRoutes } from './settings';
import { stickerRoutes } from './stickers';
import { subcontractorRoutes } from './subcontractors';
import { supportRoutes } from './support';
import { teamRoutes } from './team';
import { timeRoutes } from './time';
import { timeOffRoutes } from './time-off';
import { timesheetRoutes } from './timesheets';
import { usageRoutes } from './usage';
import { vanStockRoutes } from './van-stock';
import { vehicleLogRoutes } from './vehicle-logs';
import { vehicleRoutes } from './vehicles';
import { warehouseRoutes } from './warehouses';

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
    ...customerEquipmentRoutes,
    ...vehicleRoutes,
    ...vehicleLogRoutes,
    ...customerMessageRoutes,
    ...chatRoutes,
    ...estimateRoutes,
    ...estimateTemplateRoutes,
    ...maintenancePlanRoutes,
    ...agreementRoutes,
    ...invoiceRoutes,
    ...ledgerRoutes,
    ...readerPaymentRoutes,
    ...emailRoutes,
    ...supportRoutes,
    ...teamRoutes,
    ...timeOffRoutes,
    ...timesheetRoutes,
    ...locationRoutes,
    ...settingsRoutes,
    ...accountRoutes,
    ...accountingRoutes,
    ...businessExpenseRoutes,
    ...activityRoutes,
    ...catalogueRoutes,
    ...stickerRoutes,
    ...bundleRoutes,
    ...dashboardRoutes,
    ...warehouseRoutes,
    ...vanStockRoutes,
    ...purchasingRoutes,
    ...dispatchRoutes,
    ...drivingOrderRoutes,
    ...requestRoutes,
  ]);
