/*
 * Shows the images of one ad preview, with the draft's texts where there are any, from an answer
 * fetched for this display. `AdPreview` requests the source's path and lets the source's `read`
 * check the answer against the identity, so a mismatch arrives as a query error. While a request
 * runs or after one has failed, a status line replaces the whole content, so earlier images are
 * never left standing as if current. `ImageGrid` then follows the loading of the image files
 * themselves.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { loadTexts } from "@/i18n/config";
import { apiClient } from "@/kernel/api/api-client";
import { readRecord } from "@/kernel/api/loose-values";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { PreviewChangedError, type DraftReview, type PreviewImage, type PreviewSource } from "./ad-previews";

export function AdPreview({ source: { name, identity, path, read } }: { source: PreviewSource }) {
  const { t } = useTranslation("agent", { keyPrefix: "visualPreview" });
  const userId = useAppSelector((state) => state.auth.user?.id);
  // The user and the identity are part of the key, so an answer is not shared between users or
  // creatives. Nothing is kept after unmounting, and a failure shows at once instead of being
  // retried. Without a user no request is made; the section then says that the preview is
  // unavailable and has no refresh button.
  const { data, error, isFetching, refetch } = useQuery({
    queryKey: [`meta-acquisition-${name}`, userId, identity],
    async queryFn({ signal }) {
      // The outer `data` is the HTTP body and the inner one the record wrapped in it. `read`
      // throws if that record no longer matches `identity`.
      const preview = read(readRecord(readRecord((await apiClient.get(path, { signal })).data).data), identity);
      // `DraftDetails` takes its labels from this namespace, so the texts are loaded before the
      // query delivers a review to draw.
      if (preview.review) await loadTexts(["metaAdsAcquisition"]);
      return preview;
    },
    enabled: !!userId,
    retry: false,
    staleTime: 15_000,
    gcTime: 0,
    refetchOnMount: "always",
    refetchOnWindowFocus: false,
  });
  // Only a mismatch found by `read` counts as "changed". A failed request or failed loading of
  // texts is "unavailable".
  const failure = error instanceof PreviewChangedError ? "changed" : "unavailable";
  return (
    <section aria-label={t("title")} className="tw:@container tw:flex tw:flex-col tw:gap-2">
      <h3 className="tw:text-sm tw:font-semibold">{t("title")}</h3>
      {isFetching || error || !data ? (
        <output>{t(isFetching ? "loading" : failure)}</output>
      ) : (
        <>
          {data.review && <DraftDetails {...data.review} />}
          <ImageGrid images={data.images} />
        </>
      )}
      {userId && (
        <Button variant="tertiary" size="xs" fitContent disabled={isFetching} onClick={() => void refetch()}>
          {t("refresh")}
        </Button>
      )}
    </section>
  );
}

function ImageGrid({ images }: { images: PreviewImage[] }) {
  const { t } = useTranslation("agent", { keyPrefix: "visualPreview" });
  const [loaded, setLoaded] = useState<string[]>([]);
  // Once set, this outranks the progress text and is not reset here. A refresh takes the grid off
  // the screen while it fetches, so the next grid starts with fresh state.
  const [hasFailed, setFailed] = useState(false);
  // With three formats, two loaded images still give "loading"; the third turns it to "review". A
  // format listed twice in `loaded` does no harm.
  const progress = images.every(({ format }) => loaded.includes(format)) ? "review" : "loading";
  return (
    <>
      <div className={cn("tw:grid tw:items-end tw:gap-2", images.length > 1 && "tw:@xs:grid-cols-3")}>
        {images.map(({ format, previewUrl }) => (
          <figure key={format}>
            <img
              src={previewUrl}
              alt={t(`formats.${format}`)}
              onLoad={() => setLoaded((before) => [...before, format])}
              onError={() => setFailed(true)}
              className="tw:max-h-64 tw:w-full tw:rounded-control tw:bg-canvas tw:object-contain"
            />
            <figcaption className="tw:mt-1 tw:text-ink-soft">{t(`formats.${format}`)}</figcaption>
          </figure>
        ))}
      </div>
      <output>{t(hasFailed ? "imageFailed" : progress)}</output>
    </>
  );
}

function DraftDetails({ status, copy, destinationUrl }: DraftReview) {
  const { t } = useTranslation("metaAdsAcquisition");
  // Where `t` gets a list of keys it uses the first that has a text, so an unknown status or
  // button type falls back to a general wording.
  return (
    <DefinitionList layout="rows">
      <DefinitionItem label={t("detail.ad_column.status")}>
        {t([`status.${status}`, "status.unknown_state"])}
      </DefinitionItem>
      <DefinitionItem label={t("detail.ad_column.headline")}>{copy.headline}</DefinitionItem>
      <DefinitionItem label={t("detail.retained_image.primary")}>
        <span className="tw:whitespace-pre-line">{copy.primary_text}</span>
      </DefinitionItem>
      <DefinitionItem label={t("detail.ad_column.description")}>{copy.link_description}</DefinitionItem>
      <DefinitionItem label={t("detail.ad_column.button")}>
        {t([`cta.${copy.call_to_action}`, "cta.other"])}
      </DefinitionItem>
      <DefinitionItem label={t("detail.ad_column.destination")}>{destinationUrl}</DefinitionItem>
    </DefinitionList>
  );
}
