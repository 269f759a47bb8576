/*
 * Lays an e-mail out at a fixed width of 640 pixels and scales the result to the box around it.
 * One observer keeps the box's width and the other notes the first time it is seen; the iframe is
 * rendered once there is a source, a sighting and a width above 0.
 */
import { useEffect, useMemo, useRef, useState } from "react";
import { toPreview } from "@/kit/html/frame-page";

const EMAIL_WIDTH = 640;

interface EmailPreviewFrameProps {
  html: string | null;
  src?: string | null;
  title: string;
  height?: number;
}

/** An e-mail as a small picture. There are many on a page, so each loads once it has come into view. */
export function EmailPreviewFrame({ html, src, title, height = 220 }: EmailPreviewFrameProps) {
  const box = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  const [isSeen, setSeen] = useState(false);
  useEffect(() => {
    const watchers = [
      new ResizeObserver(([entry]) => setWidth(entry?.contentRect.width ?? 0)),
      new IntersectionObserver((entries) => entries.some((entry) => entry.isIntersecting) && setSeen(true)),
    ];
    for (const watcher of watchers) watcher.observe(box.current!);
    return () => watchers.forEach((watcher) => watcher.disconnect());
  }, []);
  const srcDoc = useMemo(() => (isSeen && html ? toPreview(html) : ""), [isSeen, html]);
  // Given HTML wins over an address, and an address counts only with https. With neither, the box
  // stays empty at its full height.
  const source = html ? { srcDoc } : src?.startsWith("https://") && { src };
  // In a box 320 wide the scale is 0.5, so a height of 220 makes the iframe 440 high, drawn as
  // 220. At width 0 the division by the scale would have no finite result, hence the check before
  // rendering.
  const scale = width / EMAIL_WIDTH;
  return (
    <div ref={box} style={{ height }} className="tw:relative tw:overflow-hidden tw:bg-canvas">
      {source && isSeen && width > 0 && (
        <iframe
          {...source}
          title={title}
          sandbox=""
          tabIndex={-1}
          aria-hidden
          style={{ width: EMAIL_WIDTH, height: height / scale, transform: `scale(${scale})` }}
          className="tw:pointer-events-none tw:absolute tw:max-w-none tw:origin-top-left tw:border-0"
        />
      )}
    </div>
  );
}
