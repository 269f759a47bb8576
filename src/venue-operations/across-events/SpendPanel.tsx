export function SpendPanel() {
  return null;
}
