import { Stack } from 'expo-router';
import { Text } from 'react-native';
import { useT } from '@/data/translation';
import type { MessageKey } from '@/i18n';
import { Screen, type, usePalette } from '@/ui';

/** Stands at the place of a screen that is still to be built, so that every way to it can be used. */
function Placeholder({ titleKey }: { titleKey: MessageKey }) {
  const palette = usePalette();
  const t = useT();
  const title = t(titleKey);
  return (
    <Screen palette={palette} centred>
      <Stack.Screen options={{ headerShown: true, title }} />
      <Text style={[type.title, { color: palette.mutedForeground }]}>{title}</Text>
    </Screen>
  );
}

export const ScheduleScreen = () => <Placeholder titleKey="nav.schedule" />;
export const DispatchScreen = () => <Placeholder titleKey="nav.dispatch" />;
export const RequestsScreen = () => <Placeholder titleKey="nav.requests" />;
export const EstimatesScreen = () => <Placeholder titleKey="nav.estimates" />;
export const InvoicesScreen = () => <Placeholder titleKey="nav.invoices" />;
export const ChatScreen = () => <Placeholder titleKey="nav.chat" />;
export const ReportsScreen = () => <Placeholder titleKey="nav.reports" />;
export const JobMilestonesScreen = () => <Placeholder titleKey="jobs.paymentSchedule.title" />;
export const JobPhotoScreen = () => <Placeholder titleKey="safetyForms.editor.photoOption" />;
export const JobSubcontractorsScreen = () => <Placeholder titleKey="nav.subcontractors" />;
export const JobTimeScreen = () => <Placeholder titleKey="jobs.timeTracking.title" />;
export const CustomiseDashboardScreen = () => <Placeholder titleKey="mobile.widgets.title" />;
export const TimesheetsScreen = () => <Placeholder titleKey="mobile.more.timesheet" />;
export const ShiftFormScreen = () => <Placeholder titleKey="mobile.shift.editTitle" />;
export const CustomerMessagesScreen = () => <Placeholder titleKey="customers.detail.messages.title" />;
export const EstimateScreen = () => <Placeholder titleKey="documents.estimate" />;
export const NewEstimateScreen = () => <Placeholder titleKey="estimates.dialog.newEstimate" />;
export const EstimateTemplatesScreen = () => <Placeholder titleKey="mobile.more.quoteTemplates" />;
export const EstimateTemplateFormScreen = () => <Placeholder titleKey="mobile.quoteTemplate.editTitle" />;
export const InvoiceScreen = () => <Placeholder titleKey="documents.invoice" />;
export const NewInvoiceScreen = () => <Placeholder titleKey="invoices.newInvoice" />;
export const AgreementScreen = () => <Placeholder titleKey="maintenancePlans.agreement.planLabel" />;
export const EnrolScreen = () => <Placeholder titleKey="maintenancePlans.agreement.addToAPlan" />;
export const MaintenancePlansScreen = () => <Placeholder titleKey="maintenancePlans.title" />;
export const MaintenancePlanFormScreen = () => <Placeholder titleKey="maintenancePlans.dialog.editTitle" />;
export const SumUpReturn = () => <Placeholder titleKey="invoices.readerPayment.title" />;
export const EquipmentScreen = () => <Placeholder titleKey="common.lookup.kinds.equipment" />;
export const NewEquipmentScreen = () => <Placeholder titleKey="customers.detail.equipment.addButton" />;
export const EditEquipmentScreen = () => <Placeholder titleKey="mobile.assetEdit.title" />;
export const CatalogueScreen = () => <Placeholder titleKey="mobile.catalogue.title" />;
export const CatalogueItemScreen = () => <Placeholder titleKey="mobile.catalogue.title" />;
export const BundlesScreen = () => <Placeholder titleKey="nav.bundles" />;
export const BundleFormScreen = () => <Placeholder titleKey="mobile.bundle.editTitle" />;
export const PriceBookScreen = () => <Placeholder titleKey="mobile.priceBook.title" />;
export const PurchaseOrdersScreen = () => <Placeholder titleKey="purchaseOrders.title" />;
export const NewPurchaseOrderScreen = () => <Placeholder titleKey="mobile.newOrder.title" />;
export const PurchaseOrderScreen = () => <Placeholder titleKey="mobile.purchaseOrder.title" />;
export const SupplierInvoicesScreen = () => <Placeholder titleKey="accounting.overview.supplierLine" />;
export const SupplierInvoiceScreen = () => <Placeholder titleKey="mobile.supplierBill.title" />;
export const VehiclesScreen = () => <Placeholder titleKey="nav.vehicles" />;
export const VehicleScreen = () => <Placeholder titleKey="common.lookup.kinds.vehicle" />;
export const VehicleFormScreen = () => <Placeholder titleKey="mobile.vehicleEdit.editTitle" />;
export const VanStockScreen = () => <Placeholder titleKey="mobile.vanStock.title" />;
export const WarehousesScreen = () => <Placeholder titleKey="nav.warehouses" />;
export const WarehouseScreen = () => <Placeholder titleKey="nav.warehouses" />;
export const WarehouseFormScreen = () => <Placeholder titleKey="mobile.warehouseEdit.editTitle" />;
export const TeamScreen = () => <Placeholder titleKey="team.title" />;
export const TeamMemberScreen = () => <Placeholder titleKey="jobs.timeTracking.manualEntry.teamMember" />;
export const EditTeamMemberScreen = () => <Placeholder titleKey="team.detail.personalDetails" />;
export const WorkingHoursScreen = () => <Placeholder titleKey="team.detail.workingHours" />;
export const InviteTeamMemberScreen = () => <Placeholder titleKey="team.inviteMember" />;
export const SubcontractorsScreen = () => <Placeholder titleKey="nav.subcontractors" />;
export const SubcontractorScreen = () => <Placeholder titleKey="subcontractors.onJob.choose" />;
export const SubcontractorFormScreen = () => <Placeholder titleKey="mobile.subcontractor.editTitle" />;
export const SettingsScreen = () => <Placeholder titleKey="settings.title" />;
export const AppearanceScreen = () => <Placeholder titleKey="settings.tabs.appearance" />;
export const NotificationSettingsScreen = () => <Placeholder titleKey="settings.notifications.title" />;
export const PaymentsSettingsScreen = () => <Placeholder titleKey="settings.tabs.payments" />;
export const ProfileSettingsScreen = () => <Placeholder titleKey="team.detail.personalDetails" />;
export const DeleteAccountScreen = () => <Placeholder titleKey="mobile.deleteAccount.title" />;
export const AccountingScreen = () => <Placeholder titleKey="nav.accounting" />;
export const NewExpenseScreen = () => <Placeholder titleKey="mobile.expense.title" />;
export const ActivityScreen = () => <Placeholder titleKey="activity.title" />;
export const ReviewsScreen = () => <Placeholder titleKey="nav.reviews" />;
export const NotificationsScreen = () => <Placeholder titleKey="settings.notifications.title" />;
export const ChatRoomScreen = () => <Placeholder titleKey="mobile.message.title" />;
export const NewConversationScreen = () => <Placeholder titleKey="chat.new.title" />;
export const ChannelMembersScreen = () => <Placeholder titleKey="chat.members.title" />;
export const EmailScreen = () => <Placeholder titleKey="common.email" />;
export const EmailMessageScreen = () => <Placeholder titleKey="mobile.job.message" />;
export const ComposeScreen = () => <Placeholder titleKey="mobile.newEmail.title" />;
export const ReplyScreen = () => <Placeholder titleKey="support.reply" />;
export const EmailToJobScreen = () => <Placeholder titleKey="mobile.emailJob.title" />;
export const SupportScreen = () => <Placeholder titleKey="support.title" />;
export const SupportTicketScreen = () => <Placeholder titleKey="support.title" />;
export const NewSupportTicketScreen = () => <Placeholder titleKey="support.newTicket" />;
