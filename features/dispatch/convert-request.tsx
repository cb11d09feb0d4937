import { useRouter } from 'expo-router';
import { useT } from '@/data/translation';
import { type Palette, useSubmit } from '@/ui';
import { ConvertToJob } from './convert-to-job';
import { type RequestItem, useConvertEstimate, useConvertIssueReport } from './requests';

interface ConvertRequestProps {
  palette: Palette;
  item: RequestItem;
  onClose: () => void;
}

/** The sheet that makes a job of a fault report or of an approved estimate, and opens it. */
export const ConvertRequest = (props: ConvertRequestProps) =>
  props.item.kind === 'issue' ? <ConvertIssue {...props} /> : <ConvertEstimate {...props} />;

const ConvertIssue = (props: ConvertRequestProps) => (
  <Conversion {...props} write={useConvertIssueReport(props.item.id)} />
);

const ConvertEstimate = (props: ConvertRequestProps) => (
  <Conversion {...props} write={useConvertEstimate(props.item.id)} />
);

interface ConversionProps extends ConvertRequestProps {
  write: ReturnType<typeof useConvertEstimate>;
}

function Conversion({ palette, item, onClose, write }: ConversionProps) {
  const t = useT();
  const router = useRouter();
  const convert = useSubmit(write, {
    label: t('automations.actions.create_job_from_estimate.label'),
    leave: ({ jobId }) => {
      onClose();
      router.navigate(`/job/${jobId}`);
    },
    done: ({ alreadyConverted }) =>
      alreadyConverted
        ? {
            title: t('mobile.emailJob.alreadyAJob'),
            description: t('mobile.emailJob.raceLost'),
            variant: 'warning',
          }
        : { title: t('jobs.createdSuccess'), variant: 'success' },
  });
  return (
    <ConvertToJob
      palette={palette}
      heading={item.title}
      subheading={item.who}
      submit={convert}
      onClose={onClose}
    />
  );
}
