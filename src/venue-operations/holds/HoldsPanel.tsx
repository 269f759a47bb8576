export function HoldsPanel() {
  return null;
}
