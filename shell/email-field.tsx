import { useT } from '@/data/translation';
import { Field, type FieldProps } from '@/ui';

/** Where a member writes their own address. */
export function EmailField(props: Omit<FieldProps, 'label'>) {
  const t = useT();
  return (
    <Field
      label={t('common.email')}
      placeholder="you@company.com"
      keyboardType="email-address"
      autoComplete="email"
      autoCapitalize="none"
      autoCorrect={false}
      {...props}
    />
  );
}
