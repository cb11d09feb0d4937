/** When on the job a photo was taken, and what is said of it. */
export const PHOTO_STAGES = [
  {
    key: 'before',
    labelKey: 'mobile.job.stageBefore',
    bodyKey: 'mobile.job.deletePhotoBeforeBody',
    openKey: 'mobile.job.openPhotoBefore',
    deleteKey: 'mobile.job.deletePhotoBefore',
    queueKey: 'mobile.queueLabel.photoBefore',
  },
  {
    key: 'during',
    labelKey: 'mobile.job.stageDuring',
    bodyKey: 'mobile.job.deletePhotoDuringBody',
    openKey: 'mobile.job.openPhotoDuring',
    deleteKey: 'mobile.job.deletePhotoDuring',
    queueKey: 'mobile.queueLabel.photoDuring',
  },
  {
    key: 'after',
    labelKey: 'mobile.job.stageAfter',
    bodyKey: 'mobile.job.deletePhotoAfterBody',
    openKey: 'mobile.job.openPhotoAfter',
    deleteKey: 'mobile.job.deletePhotoAfter',
    queueKey: 'mobile.queueLabel.photoAfter',
  },
  {
    key: 'other',
    labelKey: 'mobile.job.stageOther',
    bodyKey: 'mobile.job.deletePhotoOtherBody',
    openKey: 'mobile.job.openPhotoOther',
    deleteKey: 'mobile.job.deletePhotoOther',
    queueKey: 'mobile.queueLabel.photoOther',
  },
] as const;

export type PhotoStage = (typeof PHOTO_STAGES)[number]['key'];

const OTHER = PHOTO_STAGES[3];

/** What the app doesn't know counts as "other". */
export const photoStage = (key: string | null) => PHOTO_STAGES.find((stage) => stage.key === key) ?? OTHER;
