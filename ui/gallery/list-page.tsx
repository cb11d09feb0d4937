import { useState } from 'react';
import { View } from 'react-native';
import {
  Badge,
  EmptyState,
  Fab,
  List,
  ListControls,
  ListFooter,
  ListRow,
  type Palette,
  TogglePill,
  useToast,
} from '@/ui';
import { say } from './words';

const stages = [
  { value: 'all', label: say('All stages', 'Alle Phasen') },
  { value: 'open', label: say('Open', 'Offen') },
  { value: 'done', label: say('Completed', 'Abgeschlossen') },
];
const orders = [
  { value: 'newest', label: say('Newest', 'Neueste zuerst') },
  { value: 'oldest', label: say('Oldest', 'Älteste zuerst') },
];
const jobs = Array.from({ length: 5000 }, (_, i) => ({
  id: String(i),
  title: `${['Boiler service', 'Leaking valve', 'Radiator swap', 'Heat pump check'][i % 4]} ${i + 1}`,
  customer: ['Keller', 'Harbour Café', 'Mill Lane School', 'Brandt'][(i % 7) % 4] ?? '',
  done: i % 3 === 0,
}));

/** Five thousand rows, filtered here on every letter: the search box must keep up with the fingers. */
export function ListPage({ palette }: { palette: Palette }) {
  const { showToast } = useToast();
  const [search, setSearch] = useState('');
  const [stage, setStage] = useState('all');
  const [order, setOrder] = useState('newest');
  const [mine, setMine] = useState(true);
  const [refreshing, setRefreshing] = useState(false);
  const found = jobs.filter(
    (job) =>
      job.title.toLowerCase().includes(search.trim().toLowerCase()) &&
      (stage === 'all' || job.done === (stage === 'done')),
  );
  return (
    <View style={{ flex: 1, backgroundColor: palette.background }}>
      <ListControls
        palette={palette}
        search={search}
        onSearch={setSearch}
        placeholder={say('Search jobs', 'Aufträge durchsuchen')}
        filters={[
          { label: say('Stage', 'Phase'), value: stage, options: stages, neutral: 'all', onChange: setStage },
          { label: say('Order', 'Reihenfolge'), value: order, options: orders, onChange: setOrder },
        ]}
      >
        <TogglePill
          palette={palette}
          label={say('Mine', 'Meine')}
          active={mine}
          onPress={() => setMine(!mine)}
        />
      </ListControls>
      <List
        palette={palette}
        fab
        data={found}
        keyExtractor={(job) => job.id}
        refreshing={refreshing}
        onRefresh={() => {
          setRefreshing(true);
          setTimeout(() => setRefreshing(false), 1500);
        }}
        renderItem={({ item }) => (
          <ListRow
            palette={palette}
            title={item.title}
            subtitle={item.customer}
            trailing={
              <Badge
                palette={palette}
                label={item.done ? say('Completed', 'Abgeschlossen') : say('Open', 'Offen')}
                tone={item.done ? 'success' : 'neutral'}
              />
            }
            meta="08:30"
            onPress={() => showToast({ title: item.title })}
          />
        )}
        ListEmptyComponent={
          <EmptyState
            palette={palette}
            title={say('No jobs found', 'Keine Aufträge gefunden')}
            body={say('Try another word or stage.', 'Versuchen Sie ein anderes Wort oder eine andere Phase.')}
          />
        }
        ListFooterComponent={
          <ListFooter
            palette={palette}
            loading={false}
            count={found.length}
            exhausted
            countOne="mobile.select.chosenCount"
            countMany="mobile.select.chosenCount"
          />
        }
      />
      <Fab palette={palette} label={say('Add', 'Hinzufügen')} onPress={() => undefined} />
    </View>
  );
}
