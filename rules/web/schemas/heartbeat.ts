/*
 * Validates the status report a server sends about its load, memory, disks, processes, certificate
 * and backups.
 */
import { z } from 'zod';

const amount = z.number().nonnegative();
/**
 * May be missing or null; a given time must be in UTC and end in Z.
 */
const moment = z.iso.datetime().nullish();
const count = z.int().min(0).nullish();

/**
 * The nullable fields must still be present: null passes, but leaving out healthy is refused.
 */
const processSchema = z.object({
  name: z.string().min(1).max(80),
  running: z.boolean(),
  /** Null for a process without a health check. */
  healthy: z.boolean().nullable(),
  cpuPercent: amount.nullable(),
  memoryBytes: amount.nullable(),
});

/** What each of the service's own servers reports about itself. */
export const heartbeatReportSchema = z.object({
  host: z.string().regex(/^[A-Za-z0-9][A-Za-z0-9.-]{0,252}$/, 'A host name.'),
  role: z.enum(['app', 'database']),
  release: z.string().max(120).nullish(),
  cpuCount: z.int().min(1),
  load1: amount,
  memoryTotal: amount,
  memoryAvailable: amount,
  diskTotal: amount,
  diskFree: amount,
  processes: z.array(processSchema).max(50).default([]),
  storageBackupAt: moment,
  certExpiresAt: moment,
  certName: z.string().max(253).nullish(),
  dbConnections: count,
  dbMaxConnections: count,
  walArchivedAt: moment,
  walFailedAt: moment,
  walFailedCount: count,
  dbBackupAt: moment,
  restoreTestAt: moment,
});
