import { topModal } from "../dialogs/modal-stack";

/** Nobody reads the question or the menu that has opened, and answers it, any faster. */
const TREMBLED_MS = 400;

/**
 * A control that is disabled while its request runs loses the focus for good, and Tab and a screen reader go on from
 * somewhere else. Here it gets it back once it is on again, unless something else has the focus by then.
 */
export function keepFocus(): void {
  let lost: HTMLElement | null = null;
  let isRing = false;
  /** Where the Enter or Space key went down that is still held, or trembles; null once that has been switched off. */
  let pressed: EventTarget | null = null;
  let pressedAt = -Infinity;

  new MutationObserver(() => {
    const { activeElement, body } = document;
    // Right after the change the browser hasn't taken the focus away yet.
    if (activeElement instanceof HTMLElement && activeElement.matches(":disabled")) {
      if (lost !== activeElement) isRing = activeElement.matches(":focus-visible");
      lost = activeElement;
      pressed = null;
    } else if (lost && !lost.matches(":disabled")) {
      if (activeElement === body) lost.focus({ preventScroll: true, focusVisible: isRing });
      lost = null;
    }
  }).observe(document, { subtree: true, attributeFilter: ["disabled"] });

  // A held key is meant for one button, not for what that has become, nor for the next one that has the focus. Nor is a
  // trembling one meant for the question or the menu that it has just opened.
  document.addEventListener(
    "keydown",
    (event) => {
      const { key, target, timeStamp } = event;
      const layer = (target instanceof Element && target.closest("[role=menu]")) || topModal();
      const hasOpened = layer?.contains(pressed as Node | null) === false;
      const isOnePress = event.repeat || (timeStamp - pressedAt < TREMBLED_MS && hasOpened);
      pressedAt = key === "Enter" || key === " " ? timeStamp : -Infinity;
      if (pressedAt !== timeStamp) return;
      if (!isOnePress) pressed = target;
      // On a tick box it may mean to untick a ticket before its refund, or to save what Space ticked: it does neither.
      const isAtTick = key === "Enter" && target instanceof HTMLInputElement && /checkbox|radio/.test(target.type);
      if (target !== pressed || isAtTick) event.preventDefault();
    },
    true,
  );
}
