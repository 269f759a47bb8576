/*
 * Lets the user add, order and remove a post's media. Chosen files wait in a local queue, and only
 * the first of them uploads at a time. A finished upload moves from the queue into the form's
 * `media` value, which holds addresses and types but no files. The form is told about the queue
 * through useAwaitedUpload for as long as something is in it.
 */
import { Film, X } from "lucide-react";
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { asset } from "@/kernel/asset";
import { useAwaitedUpload } from "@/kernel/form/useAwaitedUpload";
import { useUpload } from "@/kernel/uploads/useUpload";
import { Button } from "@/kit/actions/Button";
import { SortableList } from "@/kit/drag/SortableList";
import { acceptsFile } from "@/kit/files/accepts-file";
import { PhotoPicker } from "@/kit/files/PhotoPicker";
import { UploadOverlay } from "@/kit/files/UploadOverlay";
import { Field } from "@/kit/form/Field";
import { useField } from "@/kit/form/useForm";
import { showToast } from "@/kit/popups/toast";
import type { MediaKind } from "../../media-kinds";
import type { PostMedia } from "../social-post";
import { acceptedMedia } from "./composer-values";

const TYPES = { image: ["image/jpeg", "image/png", "image/webp"], video: ["video/mp4", "video/quicktime"] };

/** A post's photos and videos, in their order. They go to the storage one after another. */
export function MediaField({ kind }: { kind: MediaKind }) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "composer" });
  const { t: common } = useTranslation();
  // The first entry is the file being uploaded or the one that failed. A failed file stays in
  // front and holds up those behind it until it is retried, cancelled or removed.
  const [waiting, setWaiting] = useState<File[]>([]);
  // The order of this array is the order of the media. Reordering and removing hand `set` a new
  // array, and the url serves as each item's id.
  const { value, set } = useField<PostMedia[]>("media");
  useAwaitedUpload("media", waiting.length > 0);
  const next = () => setWaiting((all) => all.slice(1));
  // First adds the stored file to the end of the value, then drops it from the queue, which lets
  // the next one start. A "video/mp4" file is noted as a video, and whatever isn't a video as an
  // image.
  const upload = useUpload((url, file) => {
    set([...value, { url, type: file.type.startsWith("video/") ? "video" : "image" }]);
    next();
  });
  // An effect event, so the effect below can call the latest `upload` without depending on it. As
  // a dependency it could start the same file again on a later render.
  const start = useEffectEvent((file: File) => void upload.start(file));
  const [current] = waiting;
  // Runs when the front of the queue changes. With A and B chosen, A starts at once; adding C
  // changes nothing, and B starts when A leaves.
  useEffect(() => {
    if (current) start(current);
  }, [current]);

  const accept = acceptedMedia(kind).flatMap((type) => TYPES[type]);
  function add(file: File) {
    // The type is checked again here, so a file that gets past the picker's own filter is named in
    // a message and never joins the queue.
    if (acceptsFile(file, accept)) setWaiting((all) => [...all, file]);
    else showToast(common("fileTypeNotAllowed", { name: file.name }), "error");
  }
  // Waiting files count as well. A carousel with 7 stored and 3 waiting is full at 10, and other
  // kinds are full at 1.
  const isFull = value.length + waiting.length >= (kind === "carousel" ? 10 : 1);

  return (
    <Field<PostMedia[]> name="media" label={t("media")} hint={t("mediaHint")}>
      {({ id }) => (
        <div id={id} className="tw:flex tw:flex-col tw:gap-3">
          <SortableList
            layout="grid"
            className="tw:grid-cols-3 tw:empty:hidden tw:sm:grid-cols-4"
            aria-label={t("media")}
            items={value}
            disabled={value.length < 2}
            getItemId={({ url }) => url}
            onReorder={set}
            renderItem={(media, { index, handle }) => (
              <div className="tw:relative tw:aspect-square tw:overflow-hidden tw:rounded-control tw:bg-sunken">
                <MediaPreview media={media} />
                {value.length > 1 && (
                  <span className="tw:absolute tw:top-1 tw:left-1 tw:rounded-tag tw:bg-surface/90">{handle}</span>
                )}
                <Button
                  variant="tertiary"
                  size="fit-compact"
                  className="tw:absolute tw:top-1 tw:right-1"
                  aria-label={`${t("removeMedia")} ${index + 1}`}
                  startIcon={<X size={14} />}
                  onClick={() => set(value.toSpliced(index, 1))}
                />
              </div>
            )}
          />
          {current && (
            <div className="tw:relative tw:h-36 tw:rounded-control tw:border tw:border-line">
              <UploadOverlay
                uploading={!upload.failed}
                failed={upload.failed}
                progress={upload.progress}
                onRetry={() => void upload.retry()}
                onCancel={() => {
                  // The running upload is stopped before its file leaves the queue, since leaving
                  // makes the next file start on the same `upload`.
                  upload.cancel();
                  next();
                }}
              />
              {upload.failed && (
                <Button
                  variant="ghost"
                  size="xs"
                  className="tw:absolute tw:top-2 tw:right-2"
                  onClick={next}
                  aria-label={t("removeMedia")}
                  startIcon={<X size={14} />}
                />
              )}
            </div>
          )}
          <PhotoPicker
            className="tw:self-start"
            label={t("addMedia")}
            accept={accept}
            multiple={kind === "carousel"}
            disabled={isFull}
            onFileSelect={add}
          />
        </div>
      )}
    </Field>
  );
}

function MediaPreview({ media }: { media: PostMedia }) {
  // Only images are loaded for the preview; a video is shown as an icon.
  if (media.type === "image") return <img src={asset(media.url)} alt="" className="tw:size-full tw:object-cover" />;
  return (
    <span className="tw:grid tw:size-full tw:place-items-center tw:text-ink-soft">
      <Film aria-hidden size={24} />
    </span>
  );
}
