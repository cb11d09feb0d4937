/*
 * Turns a failed mail connection into a message the business can act on. The failure's text is
 * searched for known signs, and the first group that matches decides; for protocol mismatches and
 * timeouts, the port's usual encryption is weighed against the TLS setting.
 */
import { type KeyedMessage, message } from '@/i18n';

/** Whether a port starts encrypted; null when it can be either. */
export function expectedSecureForPort(port: number): boolean | null {
  if (port === 465) return true;
  return port === 587 || port === 25 ? false : null;
}

/** What most likely keeps the business's own mail server from sending. */
export function describeSmtpFailure(failure: unknown, port: number, useTls: boolean): KeyedMessage {
  // Shown with its own capitals; only the copy that is searched is lowercased.
  const detail = failure instanceof Error ? failure.message : String(failure);
  const text = detail.toLowerCase();
  const tells = (...signs: string[]) => signs.some((sign) => text.includes(sign));
  const expected = expectedSecureForPort(port);

  // Comes first, so that a text which also mentions a timeout is still reported as a certificate
  // problem.
  if (tells('cert', 'altnames')) return message('errors.smtp.certUnverified', { detail });
  if (tells('wrong version number', 'ssl3_get_record')) {
    return expected === false && useTls
      ? message('errors.smtp.tlsMustBeOff', { port })
      : message('errors.smtp.plainTextButEncrypted', { port, detail });
  }
  if (tells('greeting never received', 'etimedout')) {
    // When the port can be either or the setting already suits it, changing TLS is no likely cure.
    if (expected === null || expected === useTls) return message('errors.smtp.noAnswer', { port, detail });
    return message(expected ? 'errors.smtp.tlsMustBeOn' : 'errors.smtp.tlsMustBeOffPlain', { port });
  }
  if (tells('invalid login', 'authentication', '535')) {
    return message('errors.smtp.badCredentials', { detail });
  }
  if (tells('enotfound', 'eai_again')) return message('errors.smtp.hostNotFound', { detail });
  return message('errors.smtp.cannotConnect', { detail });
}
