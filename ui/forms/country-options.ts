import { COUNTRIES } from '@/rules';
import type { SelectOption } from './option-sheet';

export const COUNTRY_OPTIONS: readonly SelectOption[] = COUNTRIES.map(({ code, name }) => ({
  value: code,
  label: name,
  detail: code,
}));
