export function CalendarPanel() {
  return null;
}
