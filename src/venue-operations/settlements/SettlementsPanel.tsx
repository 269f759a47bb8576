export function SettlementsPanel() {
  return null;
}
