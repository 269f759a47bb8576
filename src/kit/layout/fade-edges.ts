const FADE = 32;

/** A ref for a strip that scrolls sideways without a scroll bar: it fades out on each side where there is more. */
export function fadeEdges(strip: HTMLElement | null): (() => void) | undefined {
  if (!strip) return undefined;
  const fade = () => {
    const before = Math.min(FADE, strip.scrollLeft);
    const after = Math.min(FADE, strip.scrollWidth - strip.clientWidth - strip.scrollLeft);
    strip.style.maskImage =
      before > 1 || after > 1
        ? `linear-gradient(to right, transparent, black ${before}px calc(100% - ${after}px), transparent)`
        : "";
  };
  const size = new ResizeObserver(fade);
  const content = new MutationObserver(fade);
  size.observe(strip);
  content.observe(strip, { childList: true, characterData: true, subtree: true });
  strip.addEventListener("scroll", fade, { passive: true });
  return () => {
    size.disconnect();
    content.disconnect();
    strip.removeEventListener("scroll", fade);
  };
}
