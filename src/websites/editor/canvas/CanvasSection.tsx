/*
 * Wraps one section of the page in a frame with its name, an outline and, while selected, a
 * toolbar. It changes nothing itself: choosing, moving, hiding, deleting and replacing the picture
 * all go to the callbacks. A click anywhere in the frame selects the section, so the controls
 * inside it stop their clicks from reaching the frame. The toolbar is drawn at toolsPlace when the
 * editor view offers one, and otherwise on the section's upper edge.
 */
import { ArrowDown, ArrowUp, Eye, EyeOff, ImageIcon, Trash2, type LucideIcon } from "lucide-react";
import { useEffect, useRef, useState, type DragEvent, type ReactNode } from "react";
import { createPortal } from "react-dom";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { useEditorView } from "../editor-view";
import type { PictureSource } from "../../fields/useMediaUpload";
import type { SiteBlock } from "../../sites/site-records";
import { droppedPicture } from "./dropped-picture";

interface CanvasSectionProps {
  block: SiteBlock;
  /** As visitors will see it. */
  children: ReactNode;
  isSelected: boolean;
  onSelect: () => void;
  /**
   * A direction left out means that the section can't go further that way; its button is then
   * disabled.
   */
  onMove: { up?: () => void; down?: () => void };
  onToggle: () => void;
  onDelete: () => void;
  /** For a section with a picture of its own. */
  onPicture?: (source: PictureSource) => void;
  /**
   * Disables moving and deleting, while hiding and replacing the picture stay possible.
   */
  isBusy: boolean;
}

/** A section on the canvas, which can be chosen, moved, hidden and deleted. */
export function CanvasSection(props: CanvasSectionProps) {
  const { block, children, isSelected, onSelect, onMove, onToggle, onDelete, onPicture, isBusy } = props;
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor" });
  const { toolsPlace } = useEditorView();
  const frame = useRef<HTMLDivElement>(null);
  // The hidden file input, which the toolbar's picture button opens with click().
  const file = useRef<HTMLInputElement>(null);
  const [isOver, setIsOver] = useState(false);
  const name = t(`sections.names.${block.blockType}`, { defaultValue: block.blockType });

  // Brings the section into view when it becomes selected. With "nearest", one that is already
  // fully visible does not move.
  useEffect(() => {
    if (isSelected) frame.current?.scrollIntoView({ block: "nearest", behavior: "smooth" });
  }, [isSelected]);

  // These clicks need stopping even when the toolbar is drawn elsewhere: React passes events from
  // a portal up to the component's React parents, so a press on delete would also select the
  // section.
  const tools = (
    <div
      role="toolbar"
      aria-label={name}
      className={cn(
        "tw:flex tw:font-sans tw:text-ink",
        !toolsPlace &&
          "tw:absolute tw:top-0 tw:right-2 tw:z-3 tw:-translate-y-1/2 tw:rounded-control tw:bg-surface tw:p-0.5 tw:shadow-floating",
      )}
    >
      {onPicture && <Tool label={t("canvas.replacePicture")} icon={ImageIcon} onPress={() => file.current?.click()} />}
      <Tool changes repeats label={t("canvas.moveUp")} icon={ArrowUp} disabled={isBusy} onPress={onMove.up} />
      <Tool changes repeats label={t("canvas.moveDown")} icon={ArrowDown} disabled={isBusy} onPress={onMove.down} />
      <Tool
        changes
        label={t(block.isEnabled ? "canvas.hide" : "canvas.show")}
        icon={block.isEnabled ? EyeOff : Eye}
        onPress={onToggle}
      />
      <Tool label={t("canvas.delete")} icon={Trash2} disabled={isBusy} onPress={onDelete} />
    </div>
  );

  // Makes the handler for both dragover and dragleave. Cancelling dragover is what lets the
  // browser accept a drop here. Passing onto a child may set the state to false for a moment, but
  // dragover keeps firing and sets it again, so no counting is needed.
  const drag = (isInside: boolean) => (event: DragEvent) => {
    event.preventDefault();
    setIsOver(isInside);
  };

  return (
    // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- the button with its name does the same
    <div
      ref={frame}
      onClick={onSelect}
      {...(onPicture && {
        onDragOver: drag(true),
        onDragLeave: drag(false),
        onDrop(event: DragEvent) {
          // A drop brings no dragleave, so the outline is reset here; the same call keeps the
          // browser from opening the file.
          drag(false)(event);
          // Something other than a picture can be dropped too; then onPicture is not called.
          const picture = droppedPicture(event);
          if (picture) onPicture(picture);
        },
      })}
      className="tw:group/section tw:relative tw:scroll-my-16"
    >
      <div className={cn(!block.isEnabled && "tw:opacity-35")}>
        {children || <p className="ksw-section ksw-placeholder">{t("canvas.unknownSection")}</p>}
      </div>
      <div
        className={cn(
          "tw:pointer-events-none tw:absolute tw:inset-0 tw:z-1 tw:border-2 tw:border-transparent tw:group-hover/section:border-accent-line",
          (isSelected || isOver) && "tw:border-accent tw:group-hover/section:border-accent",
        )}
      />
      <button
        type="button"
        aria-pressed={isSelected}
        onClick={(event) => {
          // Without this the frame's own click handler would call onSelect a second time.
          event.stopPropagation();
          onSelect();
        }}
        className={cn(
          "tw:absolute tw:top-0 tw:left-2 tw:z-3 tw:-translate-y-1/2 tw:rounded-control tw:bg-surface tw:px-2 tw:py-1 tw:font-sans tw:text-xs tw:font-medium tw:text-ink tw:opacity-0 tw:shadow-floating tw:group-hover/section:opacity-100 tw:focus-visible:opacity-100",
          (isSelected || !block.isEnabled) && "tw:opacity-100",
        )}
      >
        {block.isEnabled ? name : `${name} · ${t("canvas.hidden")}`}
      </button>
      {isSelected && (toolsPlace ? createPortal(tools, toolsPlace) : tools)}
      {onPicture && (
        <input
          ref={file}
          hidden
          type="file"
          accept="image/*"
          aria-label={t("canvas.replacePicture")}
          onClick={(event) => event.stopPropagation()}
          onChange={({ target }) => {
            // Empty when nothing was chosen, in which case picture is undefined.
            const [picture] = target.files ?? [];
            if (picture) onPicture(picture);
            // Cleared so that choosing the same file again counts as a change and fires this
            // handler once more.
            target.value = "";
          }}
        />
      )}
    </div>
  );
}

interface ToolProps {
  label: string;
  icon: LucideIcon;
  /** Without it, there is nothing to do. */
  onPress: (() => void) | undefined;
  disabled?: boolean;
  /** It changes the page at once. */
  changes?: boolean;
  /** Quick presses go on by as many places. */
  repeats?: boolean;
}

/**
 * A toolbar button that is disabled either on request or for want of an action. It stops the click
 * before acting, which keeps the section's frame out of it.
 */
const Tool = ({ label, icon: ToolIcon, onPress, disabled, changes, repeats }: ToolProps) => (
  <Button
    variant="ghost"
    size="icon-compact"
    aria-label={label}
    title={label}
    disabled={disabled || !onPress}
    data-confirms={changes}
    data-leafs={repeats}
    onClick={(event) => {
      event.stopPropagation();
      onPress?.();
    }}
    startIcon={<ToolIcon size={16} />}
  />
);
