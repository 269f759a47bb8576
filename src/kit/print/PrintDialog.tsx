import { QueryClientContext, type Query } from "@tanstack/react-query";
import { use, useEffect, useLayoutEffect, useRef, useState, type ReactNode } from "react";
import { createPortal } from "react-dom";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { BaseModal } from "../dialogs/BaseModal";
import { Icon } from "../icons/Icon";
import { Callout } from "../status/Callout";

interface PrintDialogProps {
  title: string;
  /** All that comes on paper. Without it there is nothing to print yet. */
  page?: ReactNode;
  /** As CSS names it: "A4", "A4 landscape", "86mm 54mm". */
  pageSize?: string;
  /** The page is made of the dashboard's own pieces, and needs their styles. */
  isStyled?: boolean;
  /** Stands over the preview, such as a choice of size, or in its place. */
  children?: ReactNode;
  onClose: () => void;
}

/** Those of this page, with what isn't printed left out of the preview too. */
function takeStyles(paper: Document): void {
  for (const style of document.querySelectorAll("style, link[rel=stylesheet]"))
    paper.head.append(style.cloneNode(true));
  const unprinted = paper.createElement("style");
  unprinted.textContent = String.raw`.tw\:print\:hidden{display:none!important}`;
  paper.head.append(unprinted);
}

/** On a line that is nearly dead, people still need their paper. */
const LONGEST_READING_MS = 10_000;

/** Paper can't be corrected, and its page may have been open since yesterday: what is older than a moment is read again. */
function useReadAnew(): "reading" | "read" | "failed" {
  const client = use(QueryClientContext);
  const [state, setState] = useState<"reading" | "read" | "failed">(client ? "reading" : "read");
  useEffect(() => {
    const timer = setTimeout(setState, LONGEST_READING_MS, "failed");
    const hasFailed = (query: Query) => query.state.status === "error" && query.state.data !== undefined;
    void client?.refetchQueries({ type: "active", stale: true }, { cancelRefetch: false }).then(() => {
      clearTimeout(timer);
      setState(client.getQueryCache().findAll({ type: "active", predicate: hasFailed }).length ? "failed" : "read");
    });
    return () => clearTimeout(timer);
  }, [client]);
  return state;
}

/** Shows a page as it will be on paper, without anything of the dashboard, and prints it. */
export function PrintDialog({ title, page, pageSize = "A4", isStyled, children, onClose }: PrintDialogProps) {
  const { t } = useTranslation();
  const frame = useRef<HTMLIFrameElement>(null);
  const [paper, setPaper] = useState<HTMLElement>();
  const reading = useReadAnew();
  // A badge is wider than a phone.
  useLayoutEffect(() => {
    if (!paper) return;
    paper.style.removeProperty("--fit");
    const { clientWidth, scrollWidth } = paper.ownerDocument.documentElement;
    if (scrollWidth > clientWidth) paper.style.setProperty("--fit", `${clientWidth / scrollWidth}`);
  });
  return (
    <BaseModal
      isOpen
      size="lg"
      title={title}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("close")}
          </Button>
          <Button
            startIcon={<Icon name="printer" />}
            disabled={!page || !paper}
            isLoading={reading === "reading"}
            onClick={() => frame.current?.contentWindow?.print()}
          >
            {t("print")}
          </Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        {children}
        {reading === "failed" && <Callout iconName="warning">{t("refreshFailed")}</Callout>}
        {page && (
          <iframe
            ref={frame}
            title={t("preview")}
            // Nothing in the page runs. The origin is shared to draw it, and printing counts as a modal.
            sandbox="allow-same-origin allow-modals"
            srcDoc={`<!doctype html><meta charset="utf-8"><meta name="referrer" content="no-referrer"><style>@page{size:${pageSize};margin:0}body{margin:0;background:#fff;color:#111;font-family:Arial,sans-serif}main{box-decoration-break:clone}h1,h1+p{break-after:avoid}@media screen{body{zoom:var(--fit,1)}}</style><body>`}
            onLoad={({ currentTarget: { contentDocument } }) => {
              if (isStyled && contentDocument) takeStyles(contentDocument);
              setPaper(contentDocument?.body);
            }}
            className="tw:block tw:h-[60vh] tw:w-full tw:rounded-card tw:bg-white tw:ring-1 tw:ring-line"
          />
        )}
        {paper && createPortal(page, paper)}
      </div>
    </BaseModal>
  );
}
