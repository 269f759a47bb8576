/*
 * Renders the designer's toolbar from its props alone. It holds no state: the parent supplies the
 * mode, the device, the undo flags and the counts, and a click only calls one of the callbacks, so
 * nothing changes on screen until the parent passes new props. Two conditions decide what is
 * shown. Read-only use drops the whole editing group, while preview mode drops just the buttons
 * for adding a block and for the style. The view and device switches stay in both cases.
 */
import { Monitor, Palette, Plus, Redo2, Smartphone, Undo2 } from "lucide-react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { MAX_DESIGN_BLOCKS } from "../design-document";
import { Tool } from "./BlockToolbar";
import { IssueDot } from "./DesignIssuesList";

/**
 * From this many blocks on, the toolbar shows the count next to the maximum: nothing at 79, the
 * notice at 80. It is only a hint and blocks no button; hasRoomFor in block-tree.ts tells whether
 * more blocks fit.
 */
const BLOCK_COUNT_NOTICE_AT = 80;

export type View = "edit" | "preview";
export type Device = "desktop" | "mobile";

interface DesignerToolbarProps {
  readOnly: boolean;
  mode: View;
  device: Device;
  /**
   * False disables the undo button but keeps it in place, so the row doesn't shift as the history
   * fills and empties.
   */
  canUndo: boolean;
  canRedo: boolean;
  blockCount: number;
  /**
   * At 0 the issues button is left out, and so it is in read-only use whatever the number.
   */
  issueCount: number;
  /**
   * Counts only while the design can be edited; in preview or read-only use the button stays away
   * even when this is true.
   */
  showAddBlock: boolean;
  showStyle: boolean;
  onModeChange: (mode: View) => void;
  onDeviceChange: (device: Device) => void;
  onUndo: () => void;
  onRedo: () => void;
  onAddBlock: () => void;
  onOpenStyle: () => void;
  onShowIssues: () => void;
}

export function DesignerToolbar(props: DesignerToolbarProps) {
  const { readOnly, mode, device, blockCount, issueCount } = props;
  const { t } = useTranslation("emailDesigner");
  // Undo, redo, the issues button and the block count test readOnly alone, so they remain in
  // preview. Using this flag for them too would take undo away from somebody who is looking at the
  // preview.
  const isEditable = !readOnly && mode === "edit";
  return (
    <div
      role="toolbar"
      aria-label={t("toolbar.label")}
      className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-1.5 tw:gap-y-2 tw:border-b tw:border-line tw:p-2"
    >
      {isEditable && props.showAddBlock && (
        <Button variant="tertiary" size="sm" fitContent startIcon={<Plus size={16} />} onClick={props.onAddBlock}>
          {t("toolbar.addBlock")}
        </Button>
      )}
      {isEditable && props.showStyle && (
        <Button variant="tertiary" size="sm" fitContent startIcon={<Palette size={16} />} onClick={props.onOpenStyle}>
          {t("toolbar.emailStyle")}
        </Button>
      )}
      {!readOnly && (
        <>
          <Tool
            icon={Undo2}
            label={t("toolbar.undo")}
            title={t("toolbar.undoHint")}
            aria-keyshortcuts="Control+Z Meta+Z"
            disabled={!props.canUndo}
            onClick={props.onUndo}
          />
          <Tool
            icon={Redo2}
            label={t("toolbar.redo")}
            title={t("toolbar.redoHint")}
            aria-keyshortcuts="Control+Shift+Z Meta+Shift+Z Control+Y"
            disabled={!props.canRedo}
            onClick={props.onRedo}
          />
          {issueCount > 0 && (
            <Button
              variant="ghost"
              size="sm"
              fitContent
              startIcon={<IssueDot level="warning" />}
              onClick={props.onShowIssues}
            >
              {t("issues.count", { count: issueCount })}
            </Button>
          )}
          {blockCount >= BLOCK_COUNT_NOTICE_AT && (
            <span className="tw:px-1 tw:text-sm tw:text-ink-soft">
              {t("toolbar.blockCount", { count: blockCount, max: MAX_DESIGN_BLOCKS })}
            </span>
          )}
        </>
      )}
      <div className="tw:ml-auto tw:flex tw:gap-2">
        <SegmentedSwitch
          size="small"
          ariaLabel={t("toolbar.viewLabel")}
          value={mode}
          onChange={props.onModeChange}
          options={[
            { value: "edit", label: t(readOnly ? "toolbar.design" : "toolbar.edit") },
            { value: "preview", label: t("toolbar.preview") },
          ]}
        />
        <SegmentedSwitch
          size="small"
          iconsOnly
          ariaLabel={t("toolbar.deviceLabel")}
          value={device}
          onChange={props.onDeviceChange}
          options={[
            { value: "desktop", label: t("toolbar.desktop"), icon: <Monitor size={16} /> },
            { value: "mobile", label: t("toolbar.mobile"), icon: <Smartphone size={16} /> },
          ]}
        />
      </div>
    </div>
  );
}
