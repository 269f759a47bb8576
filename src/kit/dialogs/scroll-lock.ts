let locks = 0;

/** Keeps the page behind a modal still. Several may lock it; it moves again once all have released it. */
export function lockPageScroll(): () => void {
  const { style } = document.documentElement;
  if (locks++ === 0) {
    // The page keeps its width when the scroll bar goes.
    const scrollBar = window.innerWidth - document.documentElement.clientWidth;
    style.overflow = "hidden";
    if (scrollBar > 0) style.paddingRight = `${scrollBar}px`;
  }
  let isReleased = false;
  return () => {
    if (isReleased) return;
    isReleased = true;
    if (--locks > 0) return;
    style.removeProperty("overflow");
    style.removeProperty("padding-right");
  };
}
