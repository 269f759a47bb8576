/*
 * Draws a badge page into a frame through a portal and has the browser print that frame. The
 * document hook supplies the page and the frame's load event supplies the body to draw it in. The
 * print effect waits until both are there.
 */
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import type { RegistrationBadge } from "../transport/registration-transport";
import { useRegistrationLabels } from "../useRegistrationLabels";
import { badgePaper } from "./badge-document";
import { useRegistrationBadgeDocument } from "./useRegistrationBadgeDocument";

interface KioskBadgePreviewProps {
  badge: RegistrationBadge;
  onPrinted?: () => void;
}

/** A guest's badge, which prints by itself, once. */
export function KioskBadgePreview({ badge, onPrinted }: KioskBadgePreviewProps) {
  const { t } = useRegistrationLabels();
  const { page } = useRegistrationBadgeDocument(badge);
  const frame = useRef<HTMLIFrameElement>(null);
  const [paper, setPaper] = useState<HTMLElement>();
  const hasPrinted = useRef(false);
  const isDrawn = !!page && !!paper;
  // Calls the latest `onPrinted` without being a dependency, so a parent that passes a new
  // function on each render doesn't run the effect again.
  const tellPrinted = useEffectEvent(() => onPrinted?.());
  // `hasPrinted` outlives a re-run of the effect, so a page that goes and comes back isn't printed
  // a second time.
  useEffect(() => {
    if (!isDrawn || hasPrinted.current) return;
    hasPrinted.current = true;
    frame.current?.contentWindow?.print();
    tellPrinted();
  }, [isDrawn]);

  // Of "148mm 105mm" this keeps "148mm", the screen width up to which the preview shrinks.
  const [width] = badgePaper(badge).split(" ");
  if (!page) return <LoadingPanel title={t("print.loading")} />;
  return (
    // Removed as one, so that the page inside goes before its frame.
    <div>
      <iframe
        ref={frame}
        title={t("print.preview")}
        // Nothing in the page runs. The origin is shared to draw it, and printing counts as a modal.
        sandbox="allow-same-origin allow-modals"
        srcDoc={`<!doctype html><meta charset="utf-8"><meta name="referrer" content="no-referrer"><style>@page{size:${badgePaper(badge)};margin:0}body{margin:0;background:#fff;font-family:Arial,sans-serif}@media screen and (max-width:${width}){body{zoom:0.6}}</style><body>`}
        onLoad={({ currentTarget }) => setPaper(currentTarget.contentDocument?.body)}
        className="tw:block tw:h-[420px] tw:w-full tw:rounded-card tw:bg-white tw:ring-1 tw:ring-line"
      />
      {paper && createPortal(page, paper)}
    </div>
  );
}
