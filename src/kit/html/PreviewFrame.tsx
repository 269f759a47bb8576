import { useEffect, useMemo, useReducer, useState, type ComponentPropsWithRef } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { cn } from "../cn";
import { toPreview } from "./frame-page";
import { hasOutsidePictures } from "./outside-pictures";

interface PreviewFrameProps extends Pick<ComponentPropsWithRef<"iframe">, "id" | "className" | "style"> {
  html: string;
  /** What the frame shows, for assistive technology. */
  title: string;
  /** In pixels; without it the frame is as tall as its page. */
  height?: number;
}

/**
 * A whole e-mail or page from outside, with its own styles. Nothing in it runs, its forms don't send, and other sites'
 * pictures load on request only.
 */
export function PreviewFrame({ html, title, height, className, ...rest }: PreviewFrameProps) {
  const { t } = useTranslation();
  const [showsAllPictures, showAllPictures] = useReducer(() => true, false);
  const [page, setPage] = useState<Document | null>();
  const [pageHeight, setPageHeight] = useState<number>();
  useEffect(() => {
    if (!page?.body) return undefined;
    const { documentElement: root, body } = page;
    let width: number | undefined;
    const observer = new ResizeObserver(() => {
      // A page whose height follows its window would otherwise grow for ever.
      if (width === page.defaultView?.innerWidth) return;
      width = page.defaultView?.innerWidth;
      // Not the root's scroll height: that never gets less than the frame's own.
      setPageHeight(Math.max(root.offsetHeight, body.scrollHeight));
    });
    observer.observe(body);
    return () => observer.disconnect();
  }, [page]);
  const frame = (
    <iframe
      {...rest}
      title={title}
      // The origin is shared only to measure the page. With "allow-scripts" beside it there would be no sandbox.
      // The pages that its links open are no part of it.
      sandbox="allow-same-origin allow-popups allow-popups-to-escape-sandbox"
      referrerPolicy="no-referrer"
      srcDoc={useMemo(() => toPreview(html, showsAllPictures), [html, showsAllPictures])}
      height={height ?? pageHeight}
      onLoad={({ currentTarget }) => setPage(currentTarget.contentDocument)}
      className={cn("tw:block tw:w-full tw:rounded-card tw:bg-white tw:ring-1 tw:ring-line", className)}
    />
  );
  if (showsAllPictures || !hasOutsidePictures(html)) return frame;
  return (
    <>
      <p className="tw:mb-2 tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
        {t("outsidePicturesHidden")}
        <Button variant="tertiary" size="xs" fitContent onClick={showAllPictures}>
          {t("showOutsidePictures")}
        </Button>
      </p>
      {frame}
    </>
  );
}
