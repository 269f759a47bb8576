import { useTranslation } from "react-i18next";
import { PreviewFrame } from "@/kit/html/PreviewFrame";

// The editor's HTML brings no look of its own; an uploaded design's styles come later, and win.
const PLAIN_LOOK = "<style>body{font:14px/1.5 system-ui,sans-serif;margin:0;padding:12px}img{max-width:100%}</style>";

export function EmailFrame({ html, height }: { html: string; height?: number }) {
  const { t } = useTranslation();
  return <PreviewFrame title={t("preview")} html={PLAIN_LOOK + html} height={height} />;
}
