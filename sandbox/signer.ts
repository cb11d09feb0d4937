import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

type Signed<Claims> = Claims & { iat: number; exp: number };
type Reading<Claims> = { state: 'good'; claims: Signed<Claims> } | { state: 'bad' | 'lapsed' };

interface Signer<Claims extends object> {
  sign(claims: Claims, seconds: number): string;
  read(token: string): Reading<Claims>;
}

const header = encode({ alg: 'HS256', typ: 'JWT' });

/** JSON Web Tokens under a secret of this signer's own: a token made for one purpose serves no other. */
export function createSigner<Claims extends object>(): Signer<Claims> {
  const secret = randomBytes(32);
  const seal = (text: string) => createHmac('sha256', secret).update(text).digest();

  return {
    sign(claims, seconds) {
      const iat = Math.floor(Date.now() / 1000);
      const text = `${header}.${encode({ ...claims, iat, exp: iat + seconds })}`;
      return `${text}.${seal(text).toString('base64url')}`;
    },

    read(token) {
      const [head = '', payload = '', seal64 = ''] = token.split('.');
      const given = Buffer.from(seal64, 'base64url');
      const expected = seal(`${head}.${payload}`);
      if (given.length !== expected.length || !timingSafeEqual(given, expected)) return { state: 'bad' };
      const claims: Signed<Claims> = JSON.parse(Buffer.from(payload, 'base64url').toString());
      return claims.exp > Date.now() / 1000 ? { state: 'good', claims } : { state: 'lapsed' };
    },
  };
}

function encode(value: object): string {
  return Buffer.from(JSON.stringify(value)).toString('base64url');
}
