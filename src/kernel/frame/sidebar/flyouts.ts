// The menu scrolls, and its flyouts must leave it: they are placed against the sidebar by these style properties.
const VIEWPORT_MARGIN = 8;

/** Under the pointer, or holding the keyboard's focus. */
const IN_USE = ":is(:hover, :has(:focus-visible))";

function write(element: HTMLElement, property: string, pixels: number): void {
  if (element.style.getPropertyValue(property) !== `${pixels}px`) element.style.setProperty(property, `${pixels}px`);
}

/** How far a panel must move up to end inside the window, without leaving it at the top. */
export function flyoutLift(naturalTop: number, naturalBottom: number, windowHeight: number): number {
  const overflow = naturalBottom - (windowHeight - VIEWPORT_MARGIN);
  return Math.max(0, Math.min(overflow, naturalTop - VIEWPORT_MARGIN));
}

const flyoutOf = (isThin: boolean) => (isThin ? ".level2-items-inner-container" : ".level2_submenu");

/** Hands the focus from inside a flyout that is about to close to the row that it came out of. */
export function leaveFlyout(menu: HTMLElement, isThin: boolean): void {
  const flyout = document.activeElement?.closest(flyoutOf(isThin));
  if (flyout && menu.contains(flyout)) flyout.parentElement?.querySelector<HTMLElement>(".menu-row")?.focus();
}

/** Tab passes the flyouts by. Arrow Right leads into one, Up and Down through it, Left back. */
export function walkFlyout(menu: HTMLElement, isThin: boolean, event: KeyboardEvent): void {
  const row = document.activeElement;
  const inside = row?.closest(flyoutOf(isThin));
  const flyout = inside ?? row?.closest("li")?.querySelector(flyoutOf(isThin));
  if (!flyout || !(inside ? /^Arrow(Up|Down|Left)$/ : /^ArrowRight$/).test(event.key)) return;
  event.preventDefault();
  if (event.key === "ArrowLeft") return leaveFlyout(menu, isThin);
  const rows = [...flyout.querySelectorAll<HTMLElement>(":scope > li > .menu-row")];
  const next = rows.findIndex((one) => one === row) + (event.key === "ArrowUp" ? -1 : 1);
  rows.at(next % rows.length)?.focus();
}

export function anchorMenuFlyouts(menu: HTMLElement, isThin: boolean): void {
  const frame = (menu.parentElement ?? menu).getBoundingClientRect();
  const clip = menu.getBoundingClientRect();
  const anchors = isThin
    ? `.events-menu-group.submenu-open${IN_USE}, .menuitem-wrap${IN_USE}`
    : `.events-menu-group:has(.level2_container:hover), .level2_container${IN_USE}`;
  for (const element of menu.querySelectorAll<HTMLElement>(anchors)) {
    const isGroup = element.classList.contains("events-menu-group");
    const box = element.getBoundingClientRect();
    const top = isGroup && !isThin ? Math.max(box.top, clip.top) : box.top;
    const bottom = isGroup && !isThin ? Math.min(box.bottom, clip.bottom) : box.bottom;
    const prefix = isGroup ? "--group" : "--row";
    write(element, `${prefix}-top`, top - frame.top);
    write(element, `${prefix}-left`, box.left - frame.left);
    write(element, `${prefix}-height`, Math.max(bottom - top, 0));
  }

  const panels = isThin
    ? `.events-menu-group${IN_USE} > .level2-items-inner-container`
    : `.level2_container${IN_USE} > .level2_submenu`;
  for (const panel of menu.querySelectorAll<HTMLElement>(panels)) {
    const nudge = parseFloat(panel.style.getPropertyValue("--flyout-nudge")) || 0;
    const { top, bottom } = panel.getBoundingClientRect();
    write(panel, "--flyout-nudge", -flyoutLift(top - nudge, bottom - nudge, innerHeight));
  }
}
