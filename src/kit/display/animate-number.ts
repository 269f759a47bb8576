export type Easing = "linear" | "easeOut";

const curves: Record<Easing, (progress: number) => number> = {
  linear: (progress) => progress,
  easeOut: (progress) => 1 - (1 - progress) ** 3,
};

export const prefersStill = (): boolean => matchMedia("(prefers-reduced-motion: reduce)").matches;

/** Tells each frame's number on the way from one to another, at last the target itself. The answer stops it. */
export function animateNumber(
  from: number,
  to: number,
  duration: number,
  easing: Easing,
  show: (value: number) => void,
): () => void {
  let began: number | undefined;
  let frame = requestAnimationFrame(function step(now) {
    began ??= now;
    const progress = duration > 0 && !prefersStill() ? Math.min((now - began) / duration, 1) : 1;
    show(progress === 1 ? to : from + (to - from) * curves[easing](progress));
    if (progress < 1) frame = requestAnimationFrame(step);
  });
  return () => cancelAnimationFrame(frame);
}
