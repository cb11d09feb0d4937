import { useLocalSearchParams } from 'expo-router';
import type { ComponentProps, ReactNode } from 'react';
import { type RecordKind, useRecord } from '@/data/reading/use-record';
import { PermittedScreen } from './permitted-screen';
import { ReadPage } from './reading';
import type { Palette } from './theme/theme';
import { usePalette } from './theme/theme-choice';

export interface EditFormProps<Data> {
  palette: Palette;
  record: Data;
}

type Form<Data> = (props: EditFormProps<Data>) => ReactNode;

interface StoredProps<Data> extends Pick<ComponentProps<typeof ReadPage>, 'couldNotLoad' | 'missing'> {
  record: RecordKind<Data>;
}

type EditPageProps<Data> = Omit<ComponentProps<typeof PermittedScreen>, 'children'> &
  StoredProps<Data> &
  (
    | { newTitle?: undefined; form: Form<Data> }
    /** Under the id "new" it has this title, and its form makes a record: it gets null. */
    | { newTitle: string; form: Form<Data | null> }
  );

/** The form for the record whose id its address names. */
export function EditPage<Data>(props: EditPageProps<Data>) {
  const { title, permission, isOwn, refusal, newTitle, form, ...stored } = props;
  const palette = usePalette();
  const { id } = useLocalSearchParams<{ id: string }>();
  const NewForm = props.newTitle !== undefined && id === 'new' ? props.form : null;
  return (
    <PermittedScreen {...{ permission, isOwn, refusal }} title={NewForm ? newTitle : title}>
      {NewForm ? (
        <NewForm palette={palette} record={null} />
      ) : (
        <Stored key={id} {...stored} id={id} form={form} />
      )}
    </PermittedScreen>
  );
}

function Stored<Data>(props: StoredProps<Data> & { id: string; form: Form<Data> }) {
  const { id, record, form: StoredForm, ...words } = props;
  const palette = usePalette();
  return (
    <ReadPage palette={palette} read={useRecord(record, id)} {...words}>
      {(data) => <StoredForm palette={palette} record={data} />}
    </ReadPage>
  );
}
