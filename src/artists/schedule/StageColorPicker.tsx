/*
 * Offers a button that opens a panel with palette swatches and a text field for any other colour.
 * The parent owns the chosen value and receives changes through `onChange`. A swatch reports its
 * colour, closes the panel and returns the focus, whereas typing reports each text that makes a
 * colour and leaves the panel open.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { StatusDot } from "@/kit/badges/StatusDot";
import { cn } from "@/kit/cn";
import { Caret } from "@/kit/icons/Caret";
import { Input } from "@/kit/inputs/Input";
import { PopoverPanel } from "@/kit/popups/PopoverPanel";
import { cleanTypedColor, normalizeStageColor, STAGE_PALETTE } from "./stage-colors";

interface StageColorPickerProps {
  id?: string;
  value: string;
  onChange: (color: string) => void;
}

/** A colour out of the stages' palette, or any other by its digits. */
export function StageColorPicker({ id, value, onChange }: StageColorPickerProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "stages.color" });
  // Held in state and not in a ref, so that mounting the button renders again and the panel
  // receives its anchor.
  const [trigger, setTrigger] = useState<HTMLElement | null>(null);
  const [isOpen, setIsOpen] = useState(false);
  // The text as it is being typed. While undefined, the field shows `value`; leaving the field
  // resets it, so unfinished text gives way to the last accepted colour.
  const [typed, setTyped] = useState<string>();

  // The cleaned text is shown even when it isn't a colour yet, or half-typed digits would be
  // overwritten by `value`.
  function type(text: string) {
    const cleaned = cleanTypedColor(text);
    const color = normalizeStageColor(cleaned);
    setTyped(cleaned);
    if (color) onChange(color);
  }

  function pick(color: string) {
    onChange(color);
    setIsOpen(false);
    // The clicked swatch goes away with the panel, so keyboard users would otherwise lose their
    // place.
    trigger?.focus();
  }

  return (
    <>
      <Button
        ref={setTrigger}
        id={id}
        variant="tertiary"
        fitContent
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        startIcon={<StatusDot shape="square" size="lg" color={value} />}
        endIcon={<Caret isOpen={isOpen} />}
        onClick={() => setIsOpen(!isOpen)}
      >
        {t("label")}
      </Button>
      <PopoverPanel
        open={isOpen}
        onClose={() => setIsOpen(false)}
        anchor={trigger}
        placement="bottom-end"
        ariaLabel={t("label")}
        className="tw:w-60"
      >
        <div className="tw:grid tw:grid-cols-5 tw:gap-2">
          {STAGE_PALETTE.map((color) => {
            // Only `value` is lowered, so palette entries have to be in lower case to be marked as
            // current.
            const isCurrent = color === value.toLowerCase();
            return (
              <button
                key={color}
                type="button"
                aria-label={t("use", { color })}
                aria-pressed={isCurrent}
                style={{ background: color }}
                className={cn(
                  "tw:aspect-square tw:cursor-pointer tw:rounded-control tw:border-0",
                  isCurrent && "tw:ring-2 tw:ring-ink tw:ring-offset-2",
                )}
                onClick={() => pick(color)}
              />
            );
          })}
        </div>
        <p className="tw:mt-4 tw:mb-1.5 tw:text-sm tw:font-medium">{t("custom")}</p>
        <Input
          size="sm"
          aria-label={t("customLabel")}
          placeholder="#bbbff4"
          spellCheck={false}
          startIcon={<StatusDot shape="square" color={value} />}
          value={typed ?? value}
          onChange={({ target }) => type(target.value)}
          onBlur={() => setTyped(undefined)}
        />
      </PopoverPanel>
    </>
  );
}
