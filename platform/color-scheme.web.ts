/** Scroll bars and the browser's own fields follow the app's theme. */
export function setSystemScheme(choice: 'light' | 'dark' | 'system'): void {
  document.documentElement.style.colorScheme = choice === 'system' ? 'light dark' : choice;
}
