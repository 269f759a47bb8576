/** The page numbers that a page control offers, at most `room` entries; "..." stands for a gap. */
export function pageLinks(current: number, total: number, room = 7): (number | "...")[] {
  const pages = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index);
  if (total <= room) return pages(1, total);
  const inside = room - 4;
  const from = Math.min(Math.max(current - Math.floor(inside / 2), 3), total - 1 - inside);
  const to = from + inside - 1;
  return [1, from === 3 ? 2 : "...", ...pages(from, to), to === total - 2 ? total - 1 : "...", total];
}
