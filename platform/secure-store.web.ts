/** A browser offers no keychain; what is kept here is readable by this origin alone. */
export async function getSecret(key: string): Promise<string | null> {
  return localStorage.getItem(key);
}

export async function setSecret(key: string, value: string): Promise<void> {
  localStorage.setItem(key, value);
}

export async function deleteSecret(key: string): Promise<void> {
  localStorage.removeItem(key);
}
