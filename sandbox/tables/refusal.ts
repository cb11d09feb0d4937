/** What the client gets in place of rows: the status and the fields of the body. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly details: string | null = null,
    readonly hint: string | null = null,
  ) {
    super(message);
  }
}

const STATUS_OF_CODE: Record<string, number> = {
  '23503': 409,
  '23505': 409,
  '42883': 404,
  '42P01': 404,
};

/** What PostgreSQL said, as the client is told it. A fault of the sandbox itself is thrown on. */
export function refusalOf(error: unknown, signedIn: boolean): Refusal {
  if (error instanceof Refusal) return error;
  if (!(error instanceof Error) || !('code' in error) || typeof error.code !== 'string') throw error;
  const text = (field: string) => {
    const value: unknown = Reflect.get(error, field);
    return typeof value === 'string' ? value : null;
  };
  const noRight = signedIn ? 403 : 401;
  const status = error.code === '42501' ? noRight : (STATUS_OF_CODE[error.code] ?? 400);
  return new Refusal(status, error.code, error.message, text('detail'), text('hint'));
}
