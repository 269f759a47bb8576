import { tabStopsIn } from "./focus-trap";

const open: HTMLElement[] = [];
/** What opened the lowest modal, and what stood around that, the nearest first. */
let lowest: { opener: HTMLElement; places: Element[] } | undefined;
const silenced = new Set<Element>();
const watchers = new Set<() => void>();

export const topModal = (): HTMLElement | undefined => open.at(-1);

export function watchModals(watcher: () => void): () => void {
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
}

/** Toasts, a guided tour, a docked panel, and the menus of password managers and writing tools: elements of their own. */
const staysUsable = (element: Element): boolean =>
  element.hasAttribute("data-above-modals") || element.localName.includes("-");

/** Only the innermost modal can be used, and what stands above them all. */
export function silenceOthers(): void {
  const top = topModal();
  for (const element of document.body.children) {
    const isBehind = top !== undefined && element !== top && !staysUsable(element);
    if (isBehind && !element.hasAttribute("inert")) {
      element.setAttribute("inert", "");
      silenced.add(element);
    } else if (!isBehind && silenced.delete(element)) {
      element.removeAttribute("inert");
    }
  }
  document.body.classList.toggle("modal-open", top !== undefined);
  for (const watcher of watchers) watcher();
}

function placesAround(opener: HTMLElement): Element[] {
  const places: (Element | null)[] = [];
  for (let at: Element | null = opener; at && at !== document.body && at.localName !== "main"; at = at.parentElement)
    places.push(at.nextElementSibling, at.previousElementSibling, at.parentElement);
  return places.filter((place) => place !== null);
}

/** In a text field, a phone would bring up its keyboard. */
const firstStopIn = (place: Element) => tabStopsIn(place).find((stop) => !stop.matches("input, textarea"));

/** Whoever has removed a row by its own menu goes on beside it, not at the top of the page. */
function keepPlace(): void {
  const { activeElement, body } = document;
  const hasFocus = activeElement && activeElement !== body && !activeElement.closest("[inert]");
  if (hasFocus || topModal() || !lowest) return;
  const { opener, places } = lowest;
  lowest = undefined;
  let next = opener.isConnected ? opener : undefined;
  for (const place of places) if (place.isConnected) next ??= firstStopIn(place);
  (next ?? document.querySelector("main"))?.focus({ preventScroll: true });
}

/** Puts a modal, a child of the body, on top of all others until the answer is called. */
export function enterModal(element: HTMLElement, opener: Element | null = null): () => void {
  if (!open.length)
    lowest =
      opener instanceof HTMLElement && opener !== document.body ? { opener, places: placesAround(opener) } : undefined;
  // A modal that was kept while closed may stand before the one that it now opens over.
  const below = open.at(-1)?.style.getPropertyValue("--modal-depth");
  element.style.setProperty("--modal-depth", String(below ? Number(below) + 1 : 0));
  open.push(element);
  silenceOthers();
  return () => {
    open.splice(open.indexOf(element), 1);
    silenceOthers();
    // A row that holds its own dialog goes with it, but is still there now.
    queueMicrotask(keepPlace);
  };
}

/** The open modal that holds the element. */
export const modalAround = (element: Element | null | undefined): HTMLElement | null =>
  element?.closest<HTMLElement>('[aria-modal="true"]') ?? null;
