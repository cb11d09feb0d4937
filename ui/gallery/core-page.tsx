import { View } from 'react-native';
import {
  Action,
  ActionRow,
  Badge,
  Button,
  Card,
  CardLink,
  CardTitle,
  confirmDestructive,
  DetailRow,
  EmptyState,
  ErrorText,
  Fab,
  Field,
  FormButtons,
  IconButton,
  ListRow,
  Loading,
  LogoMark,
  LogoStacked,
  MemberAvatar,
  Meter,
  NavRow,
  Notice,
  type Palette,
  PhotoStrip,
  Screen,
  SectionHeading,
  spacing,
  useToast,
} from '@/ui';
import { say } from './words';

const nothing = () => undefined;

const photos = ['#7c2d12', '#166534', '#1e3a8a', '#854d0e', '#581c87'].map((color, index) => ({
  id: color,
  uri: `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><rect width="9" height="9" fill="${color}"/></svg>`)}`,
  cacheKey: color,
  label: `${say('Photo', 'Foto')} ${index + 1}`,
  busy: index === 1,
}));

export function CorePage({ palette }: { palette: Palette }) {
  const { showToast } = useToast();
  const description = say('The boiler is waiting for you.', 'Die Heizungsanlage wartet auf Sie.');
  return (
    <View style={{ flex: 1 }}>
      <Screen palette={palette} scroll fab>
        <LogoStacked palette={palette} />
        <Card
          palette={palette}
          title={say('Today', 'Heute')}
          action={<Badge palette={palette} label={say('On site', 'Vor Ort')} tone="warning" />}
        >
          <DetailRow
            palette={palette}
            label={say('Customer', 'Ansprechpartnerin')}
            value={say('Marie Keller', 'Hausverwaltung Brunnenstraße GmbH & Co. KG')}
          />
          <DetailRow palette={palette} label={say('Labour', 'Arbeitszeit')} value="1,240.00 €" numeric />
          <DetailRow palette={palette} label={say('Parts', 'Ersatzteile')} value="318.55 €" numeric />
          <Meter palette={palette} percent={62} name={say('Checklist', 'Prüfliste')} />
          <Button palette={palette} label={say('Complete job', 'Auftrag abschließen')} onPress={nothing} />
          <Button
            palette={palette}
            variant="quiet"
            label={say('Call customer', 'Kundin anrufen')}
            onPress={nothing}
          />
        </Card>
        <Card palette={palette}>
          <CardTitle
            palette={palette}
            title={say('Boiler service', 'Heizungsanlagenwartung')}
            detail={say('Marie Keller', 'Hausverwaltung Brunnenstraße GmbH & Co. KG')}
          >
            <Badge palette={palette} label={say('Paid', 'Bezahlt')} tone="success" />
          </CardTitle>
          <FormButtons
            palette={palette}
            label={say('Add', 'Hinzufügen')}
            onPress={nothing}
            onCancel={nothing}
          />
        </Card>
        <ActionRow>
          <Action palette={palette} icon="call-outline" label={say('Call', 'Anrufen')} onPress={nothing} />
          <Action
            palette={palette}
            icon="navigate-outline"
            label={say('Route', 'Wegbeschreibung')}
            onPress={nothing}
          />
          <Action
            palette={palette}
            icon="camera-outline"
            label={say('Photo', 'Fotodokumentation')}
            onPress={nothing}
          />
          <Action
            palette={palette}
            icon="mail-outline"
            label={say('Mail', 'E-Mail')}
            disabled
            onPress={nothing}
          />
        </ActionRow>

        <Card palette={palette} title={say('Jobs', 'Aufträge')} rows>
          <ListRow
            palette={palette}
            title={say('Boiler service', 'Brennwertkesselwartung mit Abgasmessung')}
            subtitle={say('Keller, 12 Mill Lane', 'Brunnenstraße 114, Hinterhaus')}
            trailing={<Badge palette={palette} label={say('Scheduled', 'Eingeplant')} tone="success" />}
            meta="08:30"
            onPress={nothing}
          />
          <ListRow
            palette={palette}
            title={say('Leaking valve', 'Tropfendes Thermostatventil')}
            subtitle={say('Harbour Café', 'Hafencafé')}
            trailing={
              <Badge
                palette={palette}
                label={say('Waiting for parts', 'Wartet auf Ersatzteile')}
                tone="danger"
              />
            }
            meta="11:00"
            onPress={nothing}
          />
          <ListRow palette={palette} title={say('A plain row', 'Eine einfache Zeile')} last />
        </Card>

        <Card
          palette={palette}
          title={say('Addresses', 'Einsatzadressen')}
          rows
          action={<CardLink palette={palette} text={say('Add', 'Hinzufügen')} onPress={nothing} />}
        >
          <NavRow
            palette={palette}
            icon="mail-outline"
            label={say('Email', 'E-Mail-Posteingang')}
            badge={3}
            onPress={nothing}
          />
          <NavRow
            palette={palette}
            icon="car-outline"
            label={say('My van', 'Mein Einsatzfahrzeug')}
            detail={say('HG 512, back at 17:00', 'HG 512, zurück um 17:00 Uhr')}
            last
            onPress={nothing}
          />
        </Card>
        <View style={{ flexDirection: 'row', gap: spacing.sm }}>
          <IconButton
            palette={palette}
            icon="trash-outline"
            label={say('Delete', 'Löschen')}
            onPress={nothing}
          />
          <IconButton
            framed
            palette={palette}
            icon="call-outline"
            label={say('Call', 'Anrufen')}
            onPress={nothing}
          />
          <IconButton
            framed
            busy
            palette={palette}
            icon="close"
            label={say('Close', 'Schließen')}
            onPress={nothing}
          />
        </View>
        <PhotoStrip palette={palette} photos={photos} onPress={({ label }) => showToast({ title: label })} />

        <Card palette={palette} title={say('Tones', 'Tönungen')}>
          <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
            <Badge palette={palette} label={say('Draft', 'Entwurf')} />
            <Badge palette={palette} label={say('Paid', 'Bezahlt')} tone="success" />
            <Badge palette={palette} label={say('Due', 'Fällig')} tone="warning" />
            <Badge palette={palette} label={say('Overdue', 'Überfällig')} tone="danger" />
            <Badge
              palette={palette}
              label={say('A label that is far too long', 'Zahlungserinnerung versendet')}
            />
          </View>
          {(['default', 'good', 'warn', 'bad'] as const).map((tone, i) => (
            <Meter key={tone} palette={palette} percent={90 - i * 22} name={tone} tone={tone} />
          ))}
        </Card>
        {(['good', 'warn', 'bad'] as const).map((tone) => (
          <Card key={tone} palette={palette} tone={tone} title={tone}>
            <DetailRow palette={palette} label={say('Balance', 'Saldo')} value="420.00 €" numeric />
          </Card>
        ))}

        <SectionHeading palette={palette}>{say('Buttons', 'Schaltflächen')}</SectionHeading>
        {(['primary', 'danger', 'quiet'] as const).map((variant) => (
          <View key={variant} style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
            <Button
              palette={palette}
              variant={variant}
              label={say('Save', 'Speichern')}
              inline
              onPress={nothing}
            />
            <Button
              palette={palette}
              variant={variant}
              label={say('Save', 'Speichern')}
              inline
              busy
              onPress={nothing}
            />
            <Button
              palette={palette}
              variant={variant}
              label={say('Save', 'Speichern')}
              inline
              size="small"
              disabled
              onPress={nothing}
            />
          </View>
        ))}
        <Button
          palette={palette}
          variant="danger"
          label={say('Delete document', 'Dokument unwiderruflich löschen')}
          onPress={() =>
            confirmDestructive({
              title: say('Delete this document?', 'Dieses Dokument löschen?'),
              message: say('This cannot be undone.', 'Das lässt sich nicht rückgängig machen.'),
              onConfirm: () => showToast({ title: say('Deleted', 'Gelöscht') }),
            })
          }
        />
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
          {(['success', 'warning', 'error', 'neutral'] as const).map((variant) => (
            <Button
              key={variant}
              palette={palette}
              variant="quiet"
              size="small"
              inline
              label={`Toast: ${variant}`}
              onPress={() =>
                showToast({ title: say('Job saved', 'Auftrag gespeichert'), description, variant })
              }
            />
          ))}
        </View>

        <Field
          palette={palette}
          label={say('Name', 'Bezeichnung')}
          placeholder={say('Boiler', 'Heizkessel')}
        />
        <Field
          palette={palette}
          label={say('Serial number', 'Fabrikationsnummer')}
          labelAccessory={<Badge palette={palette} label={say('Optional', 'Freiwillig')} />}
          hint={say('On the plate under the casing', 'Auf dem Typenschild unter der Verkleidung')}
          defaultValue="WB-2214-09"
        />
        <Field
          palette={palette}
          label="E-Mail"
          defaultValue="marie@"
          hint="never shown"
          error={say('Check the address', 'Prüfen Sie die Adresse')}
        />
        <Field palette={palette} label={say('Notes', 'Bemerkungen')} multiline placeholder="…" />
        <ErrorText
          palette={palette}
          message={say('Could not save. Try again.', 'Speichern fehlgeschlagen. Versuchen Sie es erneut.')}
        />

        <View style={{ flexDirection: 'row', alignItems: 'center', gap: spacing.md }}>
          <MemberAvatar palette={palette} fullName="marie anna von keller" />
          <MemberAvatar palette={palette} fullName="Tom" size={56} />
          <LogoMark palette={palette} />
          <LogoMark palette={palette} compact />
        </View>
        <View style={{ height: 96 }}>
          <Loading palette={palette} />
        </View>
        <Notice palette={palette} title={say('No access', 'Kein Zugriff')} body={description} />
        <View style={{ height: 320 }}>
          <EmptyState
            palette={palette}
            title={say('No jobs today', 'Heute keine Aufträge')}
            body={say('New jobs show up here by themselves.', 'Neue Aufträge erscheinen hier von selbst.')}
            action={
              <Button palette={palette} label={say('Book a job', 'Auftrag anlegen')} onPress={nothing} />
            }
          />
        </View>
      </Screen>
      <Fab palette={palette} label={say('Add', 'Hinzufügen')} onPress={nothing} />
    </View>
  );
}
