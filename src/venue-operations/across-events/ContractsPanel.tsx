export function ContractsPanel() {
  return null;
}
