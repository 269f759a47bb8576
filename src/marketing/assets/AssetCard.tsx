/*
 * Draws one marketing asset as a card in a list: a preview suited to its type, its name, channel
 * and tags, badges for what limits its visibility, and buttons to download it or copy its caption.
 * AssetCard works out the name once and hands it to the preview, the menu and DownloadButton, so
 * screen readers hear the same name everywhere. DownloadButton keeps its own busy state, so one
 * card's download does not affect another's.
 */
import { FileText } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { asset as addressOf } from "@/kernel/asset";
import { useFormat } from "@/kernel/format/useFormat";
import { RowMenu, type Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { Badge } from "@/kit/badges/Badge";
import { ImageLightbox } from "@/kit/dialogs/ImageLightbox";
import { Icon } from "@/kit/icons/Icon";
import { showToast } from "@/kit/popups/toast";
import { visibilityOf } from "./asset-draft";
import { downloadAsset, type MarketingAsset } from "./marketing-assets";

/**
 * Asks for just the two file fields, so it can be used wherever a file's address and name are
 * known, without a whole asset.
 */
export function DownloadButton({ file, name }: { file: Pick<MarketingAsset, "fileUrl" | "fileName">; name: string }) {
  const { t } = useTranslation("marketingAssets");
  const [isBusy, setBusy] = useState(false);
  async function download() {
    setBusy(true);
    // The failure is caught here and becomes a toast, so the line after it runs in both cases.
    // Were it to escape, the button would stay in its loading state.
    await downloadAsset(file).catch(() => showToast(t("downloadError"), "error"));
    setBusy(false);
  }
  return (
    <Button
      variant="tertiary"
      size="sm"
      fitContent
      aria-label={t("downloadNamed", { name })}
      startIcon={<Icon name="download" />}
      isLoading={isBusy}
      onClick={download}
    >
      {t("download")}
    </Button>
  );
}

function Preview({ asset, name }: { asset: MarketingAsset; name: string }) {
  const { t } = useTranslation("marketingAssets");
  // The lightbox is given the full file first and the thumbnail second, with blank addresses
  // filtered out. For a video the thumbnail serves as the poster, and a blank one becomes
  // undefined so that no empty poster attribute is written. An asset of type "file" gets an icon
  // and uses neither address.
  const [file, thumbnail] = [addressOf(asset.fileUrl), addressOf(asset.thumbnailUrl)];
  return (
    <div className="tw:grid tw:aspect-16/10 tw:place-items-center tw:overflow-hidden tw:rounded-control tw:bg-sunken tw:text-ink-faint">
      {asset.assetType === "image" && (
        <ImageLightbox
          sources={[file, thumbnail].filter(Boolean)}
          alt={name}
          title={name}
          openLabel={t("viewNamed", { name })}
          className="tw:max-w-none"
        />
      )}
      {asset.assetType === "video" && (
        // oxlint-disable-next-line jsx-a11y/media-has-caption -- an uploaded video brings no captions file
        <video
          controls
          preload="metadata"
          src={file}
          poster={thumbnail || undefined}
          aria-label={name}
          className="tw:aspect-16/10 tw:w-full tw:bg-black"
        />
      )}
      {asset.assetType === "file" && <FileText aria-hidden size={32} />}
    </div>
  );
}

export function AssetCard({ asset, menu }: { asset: MarketingAsset; menu?: Actions }) {
  const { t } = useTranslation("marketingAssets");
  const format = useFormat();
  // An empty title counts as missing because of `||`, so the file name steps in, and after it a
  // translated "untitled". The labels built from it therefore have something to say.
  const name = asset.title || asset.fileName || t("untitled");
  // A visible asset gets no visibility badge. If it isn't from the brand library either, the badge
  // row has no children and `empty:hidden` removes it, so no double gap is left in the card.
  const visibility = visibilityOf(asset);
  const copyCaption = () => copyAndTell(asset.suggestedCaption, t("captionCopied"));
  // The buttons are pushed down by `mt-auto`, so they line up across cards of different height in
  // one grid row. The caption is shown with `whitespace-pre-line`, which keeps its line breaks as
  // they will be copied.
  return (
    <li className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2.5 tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-3 tw:text-sm">
      <Preview asset={asset} name={name} />
      <div className="tw:flex tw:items-start tw:gap-2">
        <div className="tw:min-w-0 tw:grow tw:wrap-anywhere">
          <p className="tw:font-medium">{name}</p>
          <p className="tw:text-ink-soft">{[t(`channels.${asset.channel}`), ...asset.tags].join(" · ")}</p>
        </div>
        {menu && <RowMenu actions={menu} name={name} />}
      </div>
      <div className="tw:flex tw:flex-wrap tw:gap-1.5 tw:empty:hidden">
        {asset.isBrandLibrary && <Badge variant="orin" text={t("brandLibraryBadge")} />}
        {visibility === "hidden" && <Badge variant="silver" text={t("visibility.hidden")} />}
        {visibility === "scheduled" && (
          <Badge variant="pending" text={t("hiddenUntil", { date: format.moment(asset.visibleFrom) })} />
        )}
      </div>
      {asset.description && <p className="tw:wrap-anywhere tw:text-ink-soft">{asset.description}</p>}
      {asset.suggestedCaption && (
        <p className="tw:rounded-control tw:bg-sunken tw:px-2.5 tw:py-2 tw:wrap-anywhere tw:whitespace-pre-line">
          {asset.suggestedCaption}
        </p>
      )}
      <div className="tw:mt-auto tw:flex tw:flex-wrap tw:gap-2">
        <DownloadButton file={asset} name={name} />
        {asset.suggestedCaption && (
          <Button variant="tertiary" size="sm" fitContent startIcon={<Icon name="copy" />} onClick={copyCaption}>
            {t("copyCaption")}
          </Button>
        )}
      </div>
    </li>
  );
}
