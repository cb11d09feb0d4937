export type { IconName } from '@/platform/icon';
export { Action, ActionRow } from './action';
export { AmountField } from './amount-field';
export { Badge, type BadgeTone } from './badge';
export { BottomIsClear, useBottomInset } from './bottom-edge';
export { BRAND_GREEN } from './brand-green';
export { Button } from './button';
export { Card, Heading, SectionHeading, type Tone } from './card';
export { CardLink } from './card-link';
export { CardTitle } from './card-title';
export * from './chips';
export { ChoiceTile } from './choice-tile';
export {
  buildColorThemeCss,
  deriveSurfaces,
  hexToRgba,
  hslTripletToHex,
  inkOn,
  legible,
  readableTextOn,
} from './color';
export * from './color-tokens';
export * from './confirm';
export { CopyButton } from './copy-button';
export * from './country-options';
export * from './date-range-picker';
export * from './dates';
export * from './day-field';
export * from './errors';
export { FAB_CLEARANCE, Fab } from './fab';
export { ErrorText, Field, type FieldProps } from './field';
export { FieldButton } from './field-button';
export { FormButtons } from './form-buttons';
export { FormScreen } from './form-screen';
export { FullSheet } from './full-sheet';
export { HeaderButton } from './header-button';
export { headingLevel } from './heading-level';
export { Icon } from './icon';
export { IconButton } from './icon-button';
export { keyboardScroll } from './keyboard-scroll';
export * from './list';
export * from './list-controls';
export * from './list-page';
export * from './logo';
export type { MapPin } from './map-pins';
export * from './member-avatar';
export { Meter } from './meter';
export { MonthGrid } from './month-grid';
export { NavRow } from './nav-row';
export { tellNotAllowed } from './not-allowed';
export { NotesCard } from './notes-card';
export { EmptyState, Loading, Notice } from './notice';
export { NoticeScreen } from './notice-screen';
export * from './numbers';
export { OnceDrawn } from './once-drawn';
export * from './option-sheet';
export { PageActions } from './page-actions';
export { PageFooter } from './page-footer';
export { OlderRows, PagedList, type PagedRead } from './paged-list';
export * from './paged-query';
export { PartOfList } from './part-of-list';
export { PermittedScreen } from './permitted-screen';
export * from './photo-strip';
export * from './pin-map';
export * from './pull-to-refresh';
export {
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
export * from './refresh-control';
export { useFieldReveal } from './reveal-field';
export { DetailRow, ListRow } from './rows';
export { Screen } from './screen';
export { SearchBox } from './search-box';
export { Section } from './section';
export * from './segmented';
export * from './select';
export { SendingFileRow, SendingFiles } from './sending-file-row';
export * from './sheet';
export { type Point, StrokeCanvas, Strokes } from './stroke-canvas';
export * from './submit-footer';
export * from './switch-row';
export { Tag } from './tag';
export * from './theme';
export * from './theme-choice';
export { PageGround } from './thumb';
export { TickRow } from './tick-row';
export * from './time-wheel';
export * from './toast';
export { Touch, type TouchProps } from './touch';
export { UnsentWords } from './unsent-words';
export { useCamera } from './use-camera';
export { type Edits, useEdits } from './use-edits';
export { useClearingPhone, useSignOut } from './use-sign-out';
export { type Sender, type Submit, useSubmit } from './use-submit';
export { useWayBack } from './way-back';
export { WholeScreen } from './whole-screen';
