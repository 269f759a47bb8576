import type { DragEvent } from "react";
import { MEDIA_DRAG_TYPE } from "../editor-view";
import type { PictureSource } from "../../fields/useMediaUpload";

/** The picture that was dropped: one of the media panel's, or the first picture among the files. */
export function droppedPicture({ dataTransfer }: Pick<DragEvent, "dataTransfer">): PictureSource | undefined {
  return dataTransfer.getData(MEDIA_DRAG_TYPE) || [...dataTransfer.files].find(({ type }) => type.startsWith("image/"));
}
