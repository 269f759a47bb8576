/*
 * Draws a thin target between two sections that either opens the section picker or takes a dropped
 * picture. Both ways report the same index, the place where the new section is to go, and the
 * parent does the inserting. The wrapper has no height and the target is laid over the sections'
 * edges, so the page keeps its layout. The only state is a count of drag events, which drives the
 * highlight.
 */
import { useState, type DragEvent } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import type { PictureSource } from "../../fields/useMediaUpload";
import { droppedPicture } from "./dropped-picture";

interface BlockInsertPointProps {
  index: number;
  /** Opens the picker beside the element. */
  onOpenPicker: (index: number, anchor: HTMLElement) => void;
  /**
   * Optional; without it a dropped picture is ignored.
   */
  onDropPicture?: (index: number, source: PictureSource) => void;
  disabled?: boolean;
}

/** The place between two sections, where another can be added or a picture dropped. It takes no room. */
export function BlockInsertPoint({ index, onOpenPicker, onDropPicture, disabled }: BlockInsertPointProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.insert" });
  // Passing over a child leaves the point and enters it again.
  const [entered, setEntered] = useState(0);
  const isOver = entered > 0 && !disabled;

  function drop(event: DragEvent) {
    // Runs even when disabled, since the browser might otherwise open the dropped file in place of
    // the editor.
    event.preventDefault();
    event.stopPropagation();
    // A drop ends the drag without a dragleave, so the count has to be reset by hand or the
    // highlight would stay.
    setEntered(0);
    const picture = disabled ? undefined : droppedPicture(event);
    if (picture) onDropPicture?.(index, picture);
  }
  return (
    <div className="tw:relative tw:z-2 tw:h-0 tw:font-sans">
      <div
        onDragEnter={() => setEntered((count) => count + 1)}
        onDragLeave={() => setEntered((count) => count - 1)}
        onDragOver={(event) => event.preventDefault()}
        onDrop={drop}
        className="tw:group/insert tw:absolute tw:inset-x-0 tw:-top-4 tw:grid tw:h-8 tw:place-items-center"
      >
        <span
          className={cn(
            "tw:absolute tw:inset-x-2 tw:top-1/2 tw:h-0.5 tw:-translate-y-1/2 tw:rounded-full tw:bg-accent tw:opacity-0 tw:group-focus-within/insert:opacity-100 tw:group-hover/insert:opacity-100",
            isOver && "tw:h-full tw:rounded-control tw:opacity-40",
          )}
        />
        <button
          type="button"
          aria-label={t("addHere")}
          title={t("addHere")}
          disabled={disabled}
          onClick={(event) => {
            event.stopPropagation();
            // The button itself is passed, not event.target, which could be the icon inside it.
            onOpenPicker(index, event.currentTarget);
          }}
          className="tw:relative tw:grid tw:size-7 tw:place-items-center tw:rounded-full tw:bg-accent tw:text-on-accent tw:opacity-0 tw:shadow-floating tw:group-hover/insert:opacity-100 tw:focus-visible:opacity-100 tw:disabled:hidden tw:pointer-coarse:size-11 tw:pointer-coarse:opacity-100"
        >
          <Icon name="plus" size={16} />
        </button>
      </div>
    </div>
  );
}
