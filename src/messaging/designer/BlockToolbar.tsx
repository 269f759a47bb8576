/*
 * Draws the controls of one block and the input for typing a text in place. Neither part keeps the
 * document: presses and keystrokes go out through callbacks, and the new text comes back as the
 * `value` prop. The input remembers just the text it started with, so that Escape can hand it back
 * before `onDone` ends the typing.
 */
import { ArrowDown, ArrowUp, Copy, GripVertical, Pencil, Trash2, type LucideIcon } from "lucide-react";
import { useState, type ComponentProps, type CSSProperties } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { isComposingKey } from "@/kit/browser/composing";
import { useEscape } from "@/kit/browser/useEscape";

type ToolProps = { icon: LucideIcon; label: string } & ComponentProps<"button">;

/**
 * Takes `ref` out so that it isn't spread onto the kit's button. The rest is spread last, so a
 * caller's prop wins over the defaults here.
 */
export function Tool({ icon: Icon, label, ref: _ref, ...rest }: ToolProps) {
  return (
    <Button
      variant="ghost"
      size="icon-compact"
      aria-label={label}
      title={label}
      startIcon={<Icon size={16} />}
      {...rest}
    />
  );
}

interface BlockToolbarProps {
  label: string;
  canMoveUp: boolean;
  canMoveDown: boolean;
  canDuplicate: boolean;
  /** For the grip, which carries the block by keyboard. */
  grip: ComponentProps<"button">;
  onMove: (delta: number) => void;
  /**
   * A callback that is left out removes its button, whereas a false `can…` flag leaves the button
   * visible but disabled.
   */
  onEdit?: () => void;
  onDuplicate?: () => void;
  onRemove?: () => void;
}

export function BlockToolbar(props: BlockToolbarProps) {
  const { label, canMoveUp, canMoveDown, canDuplicate, grip, onMove, onEdit, onDuplicate, onRemove } = props;
  const { t } = useTranslation("emailDesigner", { keyPrefix: "toolbar" });
  return (
    <div
      role="toolbar"
      aria-label={t("blockActions", { block: label })}
      className="tw:absolute tw:right-0 tw:bottom-full tw:z-10 tw:mb-1 tw:flex tw:rounded-control tw:bg-surface tw:p-0.5 tw:font-sans tw:shadow-floating"
    >
      {onEdit && <Tool icon={Pencil} label={t("edit")} onClick={onEdit} />}
      <Tool icon={ArrowUp} label={t("moveUp")} disabled={!canMoveUp} onClick={() => onMove(-1)} />
      <Tool icon={ArrowDown} label={t("moveDown")} disabled={!canMoveDown} onClick={() => onMove(1)} />
      {onDuplicate && <Tool icon={Copy} label={t("duplicate")} disabled={!canDuplicate} onClick={onDuplicate} />}
      {onRemove && <Tool icon={Trash2} label={t("remove")} onClick={onRemove} />}
      {/* Not the kit's button, whose press in a form would start no drag. */}
      <button
        type="button"
        draggable
        aria-label={t("drag")}
        title={t("drag")}
        className="tw:cursor-grab tw:rounded-control tw:px-1.5 tw:text-ink tw:hover:bg-hover tw:aria-pressed:bg-accent-soft"
        {...grip}
      >
        <GripVertical size={16} aria-hidden />
      </button>
    </div>
  );
}

interface InlineTextEditProps {
  value: string;
  ariaLabel: string;
  placeholder: string;
  style: CSSProperties;
  onChange: (text: string) => void;
  onDone: () => void;
}

/**
 * Stays outside the component so that React sees the same ref at each render. An inline function
 * would run again after a keystroke and select the whole text, and the next letter would replace
 * it.
 */
const takeFocus = (input: HTMLInputElement | null) => {
  input?.focus();
  input?.select();
};

export function InlineTextEdit({ value, ariaLabel, onChange, onDone, ...rest }: InlineTextEditProps) {
  const [before] = useState(value);
  // After “Sale” became “Sales”, Escape sends “Sale”; an unchanged text sends nothing, which
  // spares an empty edit.
  useEscape(true, () => {
    if (value !== before) onChange(before);
    onDone();
  });
  return (
    <input
      {...rest}
      ref={takeFocus}
      aria-label={ariaLabel}
      value={value}
      maxLength={500}
      className="tw:block tw:w-full tw:bg-transparent tw:p-0 tw:outline-none"
      onChange={({ target }) => onChange(target.value)}
      onBlur={onDone}
      onKeyDown={(press) => {
        // Enter that confirms an input method's composition belongs to the word being composed and
        // mustn't end the typing.
        if (press.key !== "Enter" || isComposingKey(press)) return;
        press.preventDefault();
        onDone();
      }}
    />
  );
}
