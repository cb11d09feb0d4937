/*
 * Accepts a note body of 1 to 5000 characters, untrimmed.
 */
import { z } from 'zod';

export const jobNoteSchema = z.object({ body: z.string().min(1).max(5000) });
