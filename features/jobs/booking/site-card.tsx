import { useT } from '@/data/translation';
import type { CustomerProperty } from '@/features/sales/customers';
import { shortAddress } from '@/features/sales/property-address';
import { Badge, Card, ListRow, type Palette } from '@/ui';

interface SiteCardProps {
  palette: Palette;
  sites: CustomerProperty[];
  /** The chosen site's id. */
  value: string | null | undefined;
  onChange: (propertyId: string) => void;
}

/** Asks at which of the customer's sites the work is done. */
export function SiteCard({ palette, sites, value, onChange }: SiteCardProps) {
  const t = useT();
  return (
    <Card palette={palette} title={t('mobile.asset.where')} rows>
      {sites.map((site, index) => (
        <SiteRow
          key={site.id}
          palette={palette}
          site={site}
          chosen={site.id === value}
          last={index === sites.length - 1}
          onPress={() => onChange(site.id)}
        />
      ))}
    </Card>
  );
}

interface SiteRowProps {
  palette: Palette;
  site: CustomerProperty;
  chosen: boolean;
  last: boolean;
  onPress: () => void;
}

function SiteRow({ palette, site, chosen, last, onPress }: SiteRowProps) {
  const t = useT();
  const address = shortAddress(site.address);
  let badge = null;
  if (chosen) badge = <Badge palette={palette} label={t('mobile.jobEdit.chosen')} tone="success" />;
  else if (site.isPrimary) badge = <Badge palette={palette} label={t('mobile.customer.mainAddress')} />;
  return (
    <ListRow
      palette={palette}
      title={site.label ?? address ?? t('common.address')}
      subtitle={site.label ? address : null}
      trailing={badge}
      last={last}
      onPress={onPress}
    />
  );
}
