import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { number, readAnswer, record, text } from "@/kernel/api/record";
import { keyOfPath } from "@/kernel/cache/refresh";
import { isDesktop } from "@/kernel/desktop";
import { Button } from "@/kit/actions/Button";
import { DockedPanel } from "@/kit/dialogs/DockedPanel";
import { showToast } from "@/kit/popups/toast";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { toWebAddress } from "@/kit/values/web-address";

const Preview = record({ previewUrl: text, expiresInSeconds: number });

async function requestPreview(widgetPath: string) {
  const { previewUrl, expiresInSeconds } = readAnswer(Preview, await apiClient.post(`${widgetPath}/preview`, {}));
  return { url: toWebAddress(previewUrl), seconds: expiresInSeconds };
}

/** A frame of the dashboard's own origin that kept it could reach into the dashboard, and lift its own sandbox. */
const sandboxFor = (url: string) =>
  `allow-scripts ${new URL(url).origin === location.origin ? "" : "allow-same-origin "}allow-forms allow-popups`;

/** The saved widget as a visitor meets it, beside the editor. */
export function ConciergePreviewPanel({ widgetPath, onClose }: { widgetPath: string; onClose: () => void }) {
  const { t } = useTranslation("concierge");
  // A new address starts the chat afresh, so it is asked for only on opening, after a save and when the user says so.
  const preview = useQuery({
    queryKey: keyOfPath(`${widgetPath}/preview`),
    queryFn: () => requestPreview(widgetPath),
    staleTime: Infinity,
    gcTime: 0,
    retry: false,
  });
  const { url, seconds = 0 } = preview.data ?? {};

  async function openInNewTab() {
    const fresh = await requestPreview(widgetPath).catch(() => undefined);
    if (!fresh?.url) return void showToast(t("errors.openPreviewFailed"), "error");
    const opened = window.open(fresh.url, "_blank");
    if (opened) opened.opener = null;
    // The desktop application hands the address to the system's browser, and has no window to show for it.
    else if (!isDesktop()) showToast(t("toast.popupsBlocked"), "warning");
  }

  function lifetime() {
    if (seconds >= 60) return t("minutePreviewToken", { minutes: Math.floor(seconds / 60) });
    return seconds > 0 ? t("secondPreviewToken", { seconds }) : t("shortLivedToken");
  }

  function body() {
    if (preview.isFetching) return <LoadingPanel rows={4} />;
    if (preview.isPending) return <p className="tw:text-ink-soft">{t("clickRefreshToLoadPreview")}</p>;
    if (preview.isError || !url)
      return (
        <Callout role="alert" iconName="warning">
          {preview.isError ? t("errors.previewFailed") : t("errors.noPreviewUrl")}
        </Callout>
      );
    return (
      <iframe
        title={t("conciergeWidgetPreviewTitle")}
        src={url}
        sandbox={sandboxFor(url)}
        className="tw:absolute tw:inset-0 tw:size-full tw:border-0"
      />
    );
  }

  return (
    <DockedPanel
      title={t("livePreview")}
      aria-label={t("conciergeWidgetLivePreview")}
      closeLabel={t("closePreview")}
      onClose={onClose}
    >
      <div className="tw:relative tw:min-h-0 tw:grow tw:bg-canvas tw:p-5">{body()}</div>
      <footer className="tw:flex tw:flex-col tw:gap-1.5 tw:border-t tw:border-line tw:px-5 tw:py-3 tw:text-xs tw:text-ink-soft">
        {!preview.isError && url && <p className="tw:font-medium tw:text-ink">{lifetime()}</p>}
        <p>{t("previewReflectsLastSaved")}</p>
        <p>{t("previewBlankHint")}</p>
        <div className="tw:mt-1.5 tw:flex tw:flex-wrap tw:gap-2">
          <Button variant="tertiary" size="sm" isLoading={preview.isFetching} onClick={() => void preview.refetch()}>
            {t("common:refresh")}
          </Button>
          <Button variant="tertiary" size="sm" onClick={() => void openInNewTab()}>
            {t("openInNewTab")}
          </Button>
        </div>
      </footer>
    </DockedPanel>
  );
}
