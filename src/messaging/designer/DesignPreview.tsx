/*
 * Shows a design as the rendered HTML that useDesignPreview returns for a brand and an input,
 * inside a PreviewFrame. The hook supplies the HTML and its request state, and the markup combines
 * the two: HTML already at hand stays on screen, faded, during a refresh, and stays under the
 * warning when one fails. The large spinner and the plain error text are for when there is no HTML
 * to fall back on.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { PreviewFrame } from "@/kit/html/PreviewFrame";
import { Callout } from "@/kit/status/Callout";
import { Spinner } from "@/kit/status/Spinner";
import type { Device } from "./DesignerToolbar";
import { isEmpty, useDesignPreview, type PreviewInput } from "./useDesignPreview";

const PREVIEW_MIN_HEIGHT = 320;
/**
 * Designer gives the editing canvas this width too, so a change here resizes the mobile view of
 * both.
 */
export const MOBILE_PREVIEW_WIDTH = 375;

interface DesignPreviewProps {
  brandId: string;
  input: PreviewInput;
  preheader?: string;
  device: Device;
}

export function DesignPreview({ brandId, input, device, preheader }: DesignPreviewProps) {
  const { t } = useTranslation("emailDesigner", { keyPrefix: "preview" });
  const { html, isRefreshing, isError, retry } = useDesignPreview(brandId, input, { preheader });
  // Sits below the hook calls because React needs the same hooks to run in the same order on every
  // render, whether or not the input is empty.
  if (isEmpty(input)) return <p className="tw:p-12 tw:text-center tw:text-ink-soft">{t("empty")}</p>;
  return (
    <div className="tw:flex tw:flex-col tw:gap-3 tw:p-3">
      <div className="tw:flex tw:flex-wrap tw:justify-between tw:gap-x-4 tw:text-sm tw:text-ink-soft">
        {t("sampleNote")}
        <span aria-live="polite" className="tw:flex tw:items-center tw:gap-2">
          {isRefreshing && html && (
            <>
              <Spinner /> {t("updating")}
            </>
          )}
        </span>
      </div>
      {isError && (
        <Callout role="alert" iconName="warning">
          <p>{t(html ? "errorStale" : "error")}</p>
          <Button variant="tertiary" size="xs" fitContent onClick={retry}>
            {t("retry")}
          </Button>
        </Callout>
      )}
      {html ? (
        <PreviewFrame
          title={t("frameTitle")}
          html={html}
          className={cn("tw:mx-auto tw:transition-opacity", isRefreshing && "tw:opacity-60")}
          style={{ minHeight: PREVIEW_MIN_HEIGHT, maxWidth: device === "mobile" ? MOBILE_PREVIEW_WIDTH : undefined }}
        />
      ) : (
        isRefreshing && (
          <output className="tw:flex tw:items-center tw:justify-center tw:gap-2 tw:p-12 tw:text-ink-soft">
            <Spinner /> {t("loading")}
          </output>
        )
      )}
    </div>
  );
}
