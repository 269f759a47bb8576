/*
 * Shows a website's media as tiles, takes uploads, and opens a dialog in which one item is
 * described, deleted or has its address copied. The panel remembers the id of the open item and
 * finds its row among the loaded ones. Uploading and deleting start from the panel, while the
 * dialog saves the description itself. A picture's tile hands over its URL when it is dragged.
 */
import { FileText } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { copyAndTell } from "@/kit/actions/copy-text";
import { Button } from "@/kit/actions/Button";
import { PhotoPicker } from "@/kit/files/PhotoPicker";
import { TextAreaField } from "@/kit/form/fields";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { MEDIA_DRAG_TYPE } from "../editor/editor-view";
import { WritingHelp } from "../fields/WritingHelp";
import { toPicture } from "../page/links";
import type { PanelProps } from "../editor/panels";
import { mediaQuery } from "../sites/site-queries";
import { isPicture, type SiteMedia } from "../sites/site-records";
import { useMediaMutations } from "./useMediaMutations";

/** The website's pictures and files. A picture can be dragged onto a page. */
export function MediaPanel({ brandId, site }: PanelProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.media" });
  const media = useShowMore(mediaQuery(brandId, site.id));
  // deleteMedia is both called and asked for its dialog. That dialog is rendered beside
  // MediaDialog and not in it, so it doesn't depend on MediaDialog staying mounted.
  const { uploadMedia, deleteMedia } = useMediaMutations(brandId, site.id);
  // Only the id is state, and the row is looked up from the loaded media. Undefined means that no
  // dialog is open.
  const [openId, setOpenId] = useState<string>();
  const open = useOpenRow(media.data, openId);
  // MediaDialog has the row's id as its key, so another item gets a fresh form and not the values
  // of the last one. It closes only once the deletion has resolved; a rejection is swallowed here
  // and leaves it open.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
        <PhotoPicker
          label={t("uploadFiles")}
          accept=""
          multiple
          busy={uploadMedia.isPending}
          onFileSelect={uploadMedia.start}
        />
        <p className="tw:text-sm tw:text-ink-soft tw:pointer-coarse:hidden">{t("dragHint")}</p>
      </div>
      <LoadState of={media} empty={<EmptyState title={t("empty")} description={t("emptyHint")} />}>
        {(rows) => (
          <ul className="tw:grid tw:grid-cols-3 tw:gap-2">
            {rows.map((each) => (
              <li key={each.id} className="tw:min-w-0">
                <MediaTile media={each} onOpen={() => setOpenId(each.id)} />
              </li>
            ))}
          </ul>
        )}
      </LoadState>
      <ShowMoreButton of={media} />
      {open && (
        <MediaDialog
          key={open.id}
          brandId={brandId}
          siteId={site.id}
          media={open}
          onDelete={() =>
            void deleteMedia(open).then(
              () => setOpenId(undefined),
              () => {},
            )
          }
          onClose={() => setOpenId(undefined)}
        />
      )}
      {deleteMedia.dialog}
    </div>
  );
}

/**
 * Only pictures can be dragged; other files show an icon. A picture without alt text says so on
 * its tile, so that it can be found without opening each one.
 */
function MediaTile({ media, onOpen }: { media: SiteMedia; onOpen: () => void }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.media" });
  const { url, fileName, altText } = media;
  // Browsers let an image be dragged by itself, so the img turns that off and the drag starts at
  // the button. Its alt is empty because the file name below already names the button.
  return (
    <button
      type="button"
      title={fileName}
      draggable={isPicture(media)}
      onDragStart={({ dataTransfer }) => {
        // The drop target has to ask for this same type. What it gets is the stored url, not the
        // result of toPicture that the tile displays.
        dataTransfer.setData(MEDIA_DRAG_TYPE, url);
        // With only "copy" allowed, a target that sets another drop effect, such as "move", gets
        // no drop.
        dataTransfer.effectAllowed = "copy";
      }}
      onClick={onOpen}
      className="tw:flex tw:w-full tw:flex-col tw:gap-1 tw:rounded-control tw:text-left"
    >
      <span className="tw:grid tw:aspect-square tw:w-full tw:place-items-center tw:overflow-hidden tw:rounded-control tw:bg-sunken tw:text-ink-soft">
        {isPicture(media) ? (
          <img src={toPicture(url)} alt="" loading="lazy" draggable={false} className="tw:size-full tw:object-cover" />
        ) : (
          <FileText size={28} />
        )}
      </span>
      <span className="tw:truncate tw:text-xs">{fileName}</span>
      {isPicture(media) && !altText && (
        <span className="tw:truncate tw:text-xs tw:text-caution">{t("notDescribed")}</span>
      )}
    </button>
  );
}

interface MediaDialogProps {
  brandId: string;
  siteId: string;
  media: SiteMedia;
  onDelete: () => void;
  onClose: () => void;
}

/**
 * Only the alt text can be edited, and only that waits for the form's submit: deleting and copying
 * the address act straight from their buttons. The draft carries the item's id, so a text begun
 * for one picture doesn't turn up at another.
 */
function MediaDialog({ brandId, siteId, media, onDelete, onClose }: MediaDialogProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.media" });
  const { t: common } = useTranslation();
  const { updateMedia } = useMediaMutations(brandId, siteId);
  const { id, url, fileName, altText } = media;
  // Completes a relative address with that of the page, so "/a.jpg" gets its scheme and host.
  // Where toPicture gives nothing, the stored url is used. The address is copied and sent along
  // with the writing request, and a relative one would mean nothing away from this page.
  const address = new URL(toPicture(url) ?? url, location.href).href;
  // The text is trimmed on saving, so that spaces alone are sent as an empty text and don't pass
  // for a description. The writing request takes the text as it is typed now, saved or not.
  return (
    <FormDialog
      size="sm"
      title={fileName}
      draftName={`media:${id}`}
      initialValues={{ id, alt_text: altText }}
      now={false}
      onSubmit={({ alt_text }) => updateMedia({ id, changes: { alt_text: alt_text.trim() } })}
      actions={
        <>
          <Button variant="secondary" onClick={onDelete}>
            {common("delete")}
          </Button>
          <Button variant="tertiary" onClick={() => void copyAndTell(address, t("addressCopied"))}>
            {t("copyAddress")}
          </Button>
        </>
      }
      onClose={onClose}
    >
      {({ values }) => (
        <>
          {isPicture(media) && (
            <img
              src={toPicture(url)}
              alt=""
              className="tw:max-h-72 tw:w-full tw:rounded-control tw:bg-sunken tw:object-contain"
            />
          )}
          <WritingHelp
            brandId={brandId}
            siteId={siteId}
            name="alt_text"
            request={() => ({ action: "alt", imageUrl: address, description: values.alt_text })}
          >
            <TextAreaField name="alt_text" label={t("altText")} hint={t("altTextHint")} />
          </WritingHelp>
        </>
      )}
    </FormDialog>
  );
}
