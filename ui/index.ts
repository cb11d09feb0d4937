export { describeError } from '@/data/describe-error';
export type { IconName } from '@/platform/icon';
export { Action, ActionRow } from './action';
export { Badge, type BadgeTone } from './badge';
export { BottomIsClear, useBottomInset } from './bottom-edge';
export { Button } from './button';
export { Card, Heading, SectionHeading, type Tone } from './card';
export { CardLink } from './card-link';
export { CardTitle } from './card-title';
export * from './confirm';
export { CopyButton } from './copy-button';
export * from './dates/date-range-picker';
export * from './dates/dates';
export * from './dates/day-field';
export { MonthGrid } from './dates/month-grid';
export * from './dates/time-wheel';
export * from './dates/today';
export { type EditFormProps, EditPage } from './edit-page';
export { FAB_CLEARANCE, Fab } from './fab';
export { AmountField } from './forms/amount-field';
export * from './forms/chips';
export { ChoiceTile } from './forms/choice-tile';
export * from './forms/country-options';
export { ErrorText, Field, type FieldProps } from './forms/field';
export { FieldButton } from './forms/field-button';
export { FormButtons } from './forms/form-buttons';
export { FormScreen } from './forms/form-screen';
export * from './forms/option-sheet';
export { useFieldReveal } from './forms/reveal-field';
export { type RowOrder, useRowOrder } from './forms/row-order';
export * from './forms/segmented';
export * from './forms/select';
export * from './forms/submit-footer';
export * from './forms/switch-row';
export { TickRow } from './forms/tick-row';
export { useClosing } from './forms/use-closing';
export { type Edits, useEdits } from './forms/use-edits';
export { type Sender, type Submit, useSubmit } from './forms/use-submit';
export { FullSheet } from './full-sheet';
export { HeaderButton } from './header-button';
export { headingLevel } from './heading-level';
export { Icon } from './icon';
export { IconButton } from './icon-button';
export { keyboardScroll } from './keyboard-scroll';
export * from './lists/list';
export * from './lists/list-controls';
export * from './lists/list-page';
export { OlderRows, PagedList, type PagedRead } from './lists/paged-list';
export * from './lists/paged-query';
export { PartOfList } from './lists/part-of-list';
export * from './lists/pull-to-refresh';
export * from './lists/refresh-control';
export { SearchBox } from './lists/search-box';
export type { MapPin } from './map/map-pins';
export * from './map/pin-map';
export * from './member-avatar';
export { Meter } from './meter';
export { NavRow } from './nav-row';
export { tellNotAllowed } from './not-allowed';
export { NotesCard } from './notes-card';
export { EmptyState, Loading, Notice } from './notice';
export { NoticeScreen } from './notice-screen';
export * from './numbers';
export { OnceDrawn } from './once-drawn';
export { PageActions } from './page-actions';
export { PageFooter } from './page-footer';
export { PermittedScreen } from './permitted-screen';
export * from './photo-strip';
export {
  ApartFromRecord,
  ReadFrame,
  ReadInstead,
  ReadMeanwhile,
  ReadPage,
  ReadSection,
  StillReading,
  useReadWhenShown,
} from './reading';
export { RecordHeader } from './record-header';
export { RecordPage } from './record-page';
export { RecordScreen } from './record-screen';
export { DetailRow, ListRow } from './rows';
export { Screen } from './screen';
export { Section } from './section';
export { SendingFileRow, SendingFiles } from './sending-file-row';
export * from './sheet';
export { type Point, StrokeCanvas, Strokes } from './stroke-canvas';
export { Tag } from './tag';
export { BRAND_GREEN } from './theme/brand-green';
export {
  buildColorThemeCss,
  deriveSurfaces,
  hexToRgba,
  hslTripletToHex,
  inkOn,
  legible,
  readableTextOn,
} from './theme/color';
export * from './theme/color-tokens';
export * from './theme/logo';
export * from './theme/theme';
export * from './theme/theme-choice';
export { PageGround } from './thumb';
export * from './toast';
export { Touch, type TouchProps } from './touch';
export { UnsentWords } from './unsent-words';
export { useCamera } from './use-camera';
export { useClearingPhone, useSignOut } from './use-sign-out';
export { useWayBack } from './way-back';
export { WholeScreen } from './whole-screen';
