/** Few browsers can hand a text to another app; the others keep it for pasting. */
export async function shareText(text: string): Promise<void> {
  if (!navigator.share) return navigator.clipboard.writeText(text);
  await navigator.share({ text }).catch((error) => {
    // Who closes the list of apps has changed their mind.
    if (error?.name !== 'AbortError') throw error;
  });
}
