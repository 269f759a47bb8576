import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { toFramePage } from "@/kit/html/frame-page";
import type { EntryOf } from "../../conversation/log-entry";
import { ArtifactCard } from "./ArtifactCard";

// A model wrote the report, and may have been steered by what it read: it runs nothing, has no origin, and can't
// carry the figures in it anywhere, whether by a picture's address or by a link's.
const POLICY = "default-src 'none'; style-src 'unsafe-inline'; img-src data:; font-src data:; form-action 'none'";
const HEAD = `<meta http-equiv="Content-Security-Policy" content="${POLICY}"><style>body{font:14px/1.45 system-ui,sans-serif}</style>`;

const prepareArtifactDocument = (html: string): string =>
  toFramePage(html, HEAD, (page) => {
    for (const element of page.querySelectorAll("noscript, template, link, iframe, frame, set, animate"))
      element.remove();
    // In Firefox, each part of a formula can be a link.
    for (const link of page.querySelectorAll("a, area, math, math *"))
      for (const name of ["href", "xlink:href"]) link.removeAttribute(name);
  });

export function HtmlArtifactCard({ entry: { artifact, summary } }: { entry: EntryOf<"html_artifact"> }) {
  const { t } = useTranslation("agent", { keyPrefix: "htmlArtifact.inline" });
  const format = useFormat();
  const { title, html, byteSize } = artifact;
  const [isOpen, setOpen] = useState(false);
  const srcDoc = useMemo(() => prepareArtifactDocument(html), [html]);
  const frameOf = (size: string) => (
    <iframe
      title={title}
      srcDoc={srcDoc}
      sandbox=""
      referrerPolicy="no-referrer"
      loading="lazy"
      className={`tw:block tw:w-full tw:rounded-control tw:border tw:border-line tw:bg-white ${size}`}
    />
  );
  return (
    <>
      <ArtifactCard
        {...{ summary, title }}
        subtitle={`${format.bytes(byteSize)} · ${t("htmlReport")}`}
        label={t("expandAriaLabel")}
        hint={t("expand")}
        onExpand={() => setOpen(true)}
      >
        {frameOf("tw:h-56")}
      </ArtifactCard>
      <BaseModal isOpen={isOpen} destroyOnClose size="full" title={title} onClose={() => setOpen(false)}>
        <div className="tw:flex tw:h-full tw:flex-col tw:gap-3">
          {summary && <p>{summary}</p>}
          {frameOf("tw:grow")}
        </div>
      </BaseModal>
    </>
  );
}
