const open: HTMLElement[] = [];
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

/** Puts a modal, a child of the body, on top of all others until the answer is called. */
export function enterModal(element: HTMLElement): () => void {
  // A modal that was kept while closed may stand before the one that it now opens over.
  const below = open.at(-1)?.style.getPropertyValue("--modal-depth");
  element.style.setProperty("--modal-depth", String(below ? Number(below) + 1 : 0));
  open.push(element);
  silenceOthers();
  return () => {
    open.splice(open.indexOf(element), 1);
    silenceOthers();
  };
}

/** The open modal that holds the element. */
export const modalAround = (element: Element | null | undefined): HTMLElement | null =>
  element?.closest<HTMLElement>('[aria-modal="true"]') ?? null;
