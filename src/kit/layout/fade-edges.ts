/**
 * The widest that a fade gets, in pixels.
 */
const FADE = 32;

/** A ref for a strip that scrolls sideways, or else down: it fades out on each side where there is more. */
export function fadeEdges(strip: HTMLElement | null, end: "right" | "bottom" = "right"): (() => void) | undefined {
  if (!strip) return undefined;
  const fade = () => {
    const [place, whole, shown] =
      end === "right"
        ? [strip.scrollLeft, strip.scrollWidth, strip.clientWidth]
        : [strip.scrollTop, strip.scrollHeight, strip.clientHeight];
    // Scrolled 10px into a strip of 500px that shows 300px, `before` is 10 and `after` is 32, cut
    // down from 190. The fades thus grow and shrink with the first and last pixels of scrolling.
    const before = Math.min(FADE, place);
    const after = Math.min(FADE, whole - shown - place);
    strip.style.maskImage =
      before > 1 || after > 1
        ? `linear-gradient(to ${end}, transparent, black ${before}px calc(100% - ${after}px), transparent)`
        : "";
  };
  // It also reports once when observing starts, which draws the first fade.
  const size = new ResizeObserver(fade);
  // Added content can widen the scrollable length without resizing the strip itself.
  const content = new MutationObserver(fade);
  size.observe(strip);
  content.observe(strip, { childList: true, characterData: true, subtree: true });
  strip.addEventListener("scroll", fade, { passive: true });
  return () => {
    size.disconnect();
    content.disconnect();
    strip.removeEventListener("scroll", fade);
    strip.style.maskImage = "";
  };
}
