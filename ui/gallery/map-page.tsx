import { onlineManager } from '@tanstack/react-query';
import { Button, type Palette, PinMap, Screen, useToast } from '@/ui';

const pins = [
  { id: 'a', lat: 52.52, lng: 13.4, label: 'Boiler service', detail: 'Keller, 12 Mill Lane' },
  { id: 'b', lat: 52.5, lng: 13.45, label: 'Leaking valve' },
  { id: 'c', lat: 52.54, lng: 13.36, label: 'Heat pump check' },
];
const people = [{ id: 'p', lat: 52.515, lng: 13.42, label: 'Tom Reed', detail: '5 minutes ago' }];
const sites = [
  { id: 's', lat: 52.53, lng: 13.44, label: 'Main warehouse', kind: 'warehouse' },
  { id: 't', lat: 52.49, lng: 13.38, label: 'Pipe supplier', kind: 'supplier' },
  { id: 'u', lat: 52.505, lng: 13.36, label: 'A kind of its own', kind: 'moon' },
];

export function MapPage({ palette }: { palette: Palette }) {
  const { showToast } = useToast();
  return (
    <Screen palette={palette} scroll>
      <PinMap
        palette={palette}
        pins={pins}
        people={people}
        sites={sites}
        onPressPin={(pin) => showToast({ title: pin.label })}
      />
      <PinMap palette={palette} pins={[]} />
      <Button
        palette={palette}
        variant="quiet"
        label="Go offline or online"
        onPress={() => onlineManager.setOnline(!onlineManager.isOnline())}
      />
    </Screen>
  );
}
