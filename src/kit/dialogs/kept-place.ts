import { tabStopsIn } from "./focus-trap";
import { topModal } from "./modal-stack";

/** What opened the lowest modal, and what stood around that, the nearest first. */
let lowest: { opener: HTMLElement; places: Element[] } | undefined;

function placesAround(opener: HTMLElement): Element[] {
  const places: (Element | null)[] = [];
  for (let at: Element | null = opener; at && at !== document.body && at.localName !== "main"; at = at.parentElement)
    places.push(at.nextElementSibling, at.previousElementSibling, at.parentElement);
  return places.filter((place) => place !== null);
}

/** Call it before a modal opens. */
export function rememberPlace(opener: Element | null): void {
  if (topModal()) return;
  lowest =
    opener instanceof HTMLElement && opener !== document.body ? { opener, places: placesAround(opener) } : undefined;
}

/** In a text field, a phone would bring up its keyboard. */
const firstStopIn = (place: Element) => tabStopsIn(place).find((stop) => !stop.matches("input, textarea"));

/** Whoever has removed a row by its own menu goes on beside it, not at the top of the page. */
export function keepPlace(): void {
  const { activeElement, body } = document;
  const hasFocus = activeElement && activeElement !== body && !activeElement.closest("[inert]");
  if (hasFocus || topModal() || !lowest) return;
  const { opener, places } = lowest;
  lowest = undefined;
  let next = opener.isConnected ? opener : undefined;
  for (const place of places) if (place.isConnected) next ??= firstStopIn(place);
  (next ?? document.querySelector("main"))?.focus({ preventScroll: true });
}
