import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { DockedPanel } from "@/kit/dialogs/DockedPanel";
import { showToast } from "@/kit/popups/toast";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { toWebAddress } from "@/kit/values/web-address";
import { apiClient } from "../api/api-client";
import { number, readAnswer, record, text } from "../api/record";
import { keyOfPath } from "../cache/refresh";
import { openTab, PopupsBlocked } from "../open-tab";

const Preview = record({ previewUrl: text, expiresInSeconds: number });

async function requestPreview(path: string, mode?: string) {
  const { previewUrl, expiresInSeconds } = readAnswer(Preview, await apiClient.post(path, { mode }));
  return { url: toWebAddress(previewUrl), seconds: expiresInSeconds };
}

/** A frame of the dashboard's own origin that kept it could reach into the dashboard, and lift its own sandbox. */
const sandboxFor = (url: string) =>
  `allow-scripts ${new URL(url).origin === location.origin ? "" : "allow-same-origin "}allow-forms allow-popups`;

interface PreviewTexts {
  title: string;
  panel: string;
  frame: string;
  close: string;
  openInNewTab: string;
  /** What the preview shows, and what to do where it stays blank. */
  notes: string[];
  lifetime: (seconds: number) => string;
  notLoaded: string;
  failed: string;
  noAddress: string;
  openFailed: string;
  popupsBlocked: string;
}

interface Props {
  /** The API's path of the widget. */
  widgetPath: string;
  /** Which of its previews a widget shows that has several. */
  mode?: string;
  texts: PreviewTexts;
  onClose: () => void;
  /** Stand above the preview. */
  children?: ReactNode;
}

/** A saved widget as a visitor meets it, beside its editor. */
export function WidgetPreviewPanel({ widgetPath, mode, texts, onClose, children }: Props) {
  const { t } = useTranslation();
  const path = `${widgetPath}/preview`;
  // A new address starts the widget afresh, so it is asked for only on opening, after a save and when the user says so.
  const preview = useQuery({
    queryKey: [...keyOfPath(path), { mode }],
    queryFn: () => requestPreview(path, mode),
    staleTime: Infinity,
    gcTime: 0,
    retry: false,
  });
  const { url, seconds = 0 } = preview.data ?? {};

  async function openInNewTab() {
    try {
      await openTab(async () => (await requestPreview(path, mode)).url);
    } catch (failure) {
      if (failure instanceof PopupsBlocked) showToast(texts.popupsBlocked, "warning");
      else showToast(texts.openFailed, "error");
    }
  }

  function body() {
    if (preview.isFetching) return <LoadingPanel rows={4} />;
    if (preview.isPending) return <p className="tw:text-ink-soft">{texts.notLoaded}</p>;
    if (preview.isError || !url)
      return (
        <Callout role="alert" iconName="warning">
          {preview.isError ? texts.failed : texts.noAddress}
        </Callout>
      );
    return (
      <iframe
        title={texts.frame}
        src={url}
        sandbox={sandboxFor(url)}
        className="tw:absolute tw:inset-0 tw:size-full tw:border-0"
      />
    );
  }

  return (
    <DockedPanel title={texts.title} aria-label={texts.panel} closeLabel={texts.close} onClose={onClose}>
      {children}
      <div className="tw:relative tw:min-h-0 tw:grow tw:bg-canvas tw:p-5">{body()}</div>
      <footer className="tw:flex tw:flex-col tw:gap-1.5 tw:border-t tw:border-line tw:px-5 tw:py-3 tw:text-xs tw:text-ink-soft">
        {!preview.isError && url && <p className="tw:font-medium tw:text-ink">{texts.lifetime(seconds)}</p>}
        {texts.notes.map((note) => (
          <p key={note}>{note}</p>
        ))}
        <div className="tw:mt-1.5 tw:flex tw:flex-wrap tw:gap-2">
          <Button variant="tertiary" size="sm" isLoading={preview.isFetching} onClick={() => void preview.refetch()}>
            {t("refresh")}
          </Button>
          <Button variant="tertiary" size="sm" onClick={() => void openInNewTab()}>
            {texts.openInNewTab}
          </Button>
        </div>
      </footer>
    </DockedPanel>
  );
}
