export function SpacesPanel() {
  return null;
}
