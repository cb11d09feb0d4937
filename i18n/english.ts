import accounting from './catalogues/en/accounting.json';
import activity from './catalogues/en/activity.json';
import automations from './catalogues/en/automations.json';
import bundles from './catalogues/en/bundles.json';
import campaigns from './catalogues/en/campaigns.json';
import chat from './catalogues/en/chat.json';
import checklists from './catalogues/en/checklists.json';
import common from './catalogues/en/common.json';
import customers from './catalogues/en/customers.json';
import dashboard from './catalogues/en/dashboard.json';
import documents from './catalogues/en/documents.json';
import emails from './catalogues/en/emails.json';
import equipment from './catalogues/en/equipment.json';
import errors from './catalogues/en/errors.json';
import estimates from './catalogues/en/estimates.json';
import estimateTemplates from './catalogues/en/estimateTemplates.json';
import invoices from './catalogues/en/invoices.json';
import jobs from './catalogues/en/jobs.json';
import language from './catalogues/en/language.json';
import maintenancePlans from './catalogues/en/maintenancePlans.json';
import materials from './catalogues/en/materials.json';
import mobile from './catalogues/en/mobile.json';
import nav from './catalogues/en/nav.json';
import notifications from './catalogues/en/notifications.json';
import priceBook from './catalogues/en/priceBook.json';
import products from './catalogues/en/products.json';
import purchaseOrders from './catalogues/en/purchaseOrders.json';
import reports from './catalogues/en/reports.json';
import requests from './catalogues/en/requests.json';
import reviews from './catalogues/en/reviews.json';
import safetyForms from './catalogues/en/safetyForms.json';
import schedule from './catalogues/en/schedule.json';
import services from './catalogues/en/services.json';
import settings from './catalogues/en/settings.json';
import siteBuilder from './catalogues/en/siteBuilder.json';
import subcontractors from './catalogues/en/subcontractors.json';
import supplierInvoices from './catalogues/en/supplierInvoices.json';
import suppliers from './catalogues/en/suppliers.json';
import support from './catalogues/en/support.json';
import team from './catalogues/en/team.json';
import vehicles from './catalogues/en/vehicles.json';
import warehouses from './catalogues/en/warehouses.json';

/** The English catalogue: the source of every key, and the fallback of all other languages. */
export const english = {
  nav,
  language,
  common,
  dashboard,
  jobs,
  checklists,
  safetyForms,
  customers,
  estimates,
  estimateTemplates,
  invoices,
  purchaseOrders,
  products,
  materials,
  supplierInvoices,
  suppliers,
  equipment,
  services,
  team,
  schedule,
  chat,
  reports,
  support,
  settings,
  requests,
  reviews,
  priceBook,
  vehicles,
  warehouses,
  bundles,
  siteBuilder,
  documents,
  campaigns,
  subcontractors,
  accounting,
  emails,
  activity,
  automations,
  maintenancePlans,
  notifications,
  mobile,
  errors,
};
