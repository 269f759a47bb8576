/*
 * Lists the parts of a set-up copy as checkboxes and says in words what a part would add, keep or
 * leave behind. The ticked keys belong to the parent: a row reports its tick, the list makes a new
 * array of keys from it and hands that to onChange. Parts that add nothing and have no obstacle
 * move to a section that starts closed.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import type { SetupCopyPart } from "./setup-copy";

/**
 * Rows and the select-all button both go by this. A part with 3 things to add still can't be
 * ticked while it has a reason in unavailable.
 */
export const canCopy = ({ copy, unavailable }: SetupCopyPart): boolean => copy > 0 && !unavailable;

interface SetupCopyPartsListProps {
  parts: SetupCopyPart[];
  ticked: string[];
  onChange: (ticked: string[]) => void;
  disabled?: boolean;
}

/** What each part of the set-up would add, to be ticked. */
export function SetupCopyPartsList({ parts, ticked, onChange, disabled }: SetupCopyPartsListProps) {
  const { t } = useTranslation("eventSetupCopy", { keyPrefix: "preview" });
  // Not simply the reverse of canCopy: an unavailable part isn't idle, so its reason stays in
  // sight in the open list.
  const idle = parts.filter(({ copy, unavailable }) => !copy && !unavailable);
  const tickable = parts.filter(canCopy).map(({ key }) => key);
  // Ticked keys that can't be copied don't matter here. For no tickable parts this is true, but
  // the button that reads it needs at least two.
  const isAllTicked = tickable.every((key) => ticked.includes(key));
  // A changed key is first taken out and then, if ticked, put at the end, so it can't be in the
  // array twice.
  const rowOf = (part: SetupCopyPart) => (
    <SetupCopyPartRow
      key={part.key}
      part={part}
      isTicked={ticked.includes(part.key)}
      disabled={disabled}
      onChange={(isTicked) => onChange([...ticked.filter((key) => key !== part.key), ...(isTicked ? [part.key] : [])])}
    />
  );
  return (
    <div data-walkthrough="em-setup-copy-parts" className="tw:flex tw:flex-col tw:gap-4">
      {tickable.length > 1 && (
        <Button
          variant="tertiary"
          size="sm"
          fitContent
          disabled={disabled}
          onClick={() => onChange(isAllTicked ? [] : tickable)}
        >
          {t(isAllTicked ? "selectNone" : "selectAll")}
        </Button>
      )}
      <ul aria-label={t("listLabel")} className="tw:flex tw:flex-col tw:gap-4">
        {parts.filter((part) => !idle.includes(part)).map(rowOf)}
      </ul>
      {idle.length > 0 && (
        <CollapsibleSection defaultOpen={false} title={t("nothingToAdd", { count: idle.length })}>
          <ul className="tw:flex tw:flex-col tw:gap-4">{idle.map(rowOf)}</ul>
        </CollapsibleSection>
      )}
    </div>
  );
}

interface SetupCopyPartRowProps {
  part: SetupCopyPart;
  isTicked: boolean;
  disabled?: boolean;
  onChange: (isTicked: boolean) => void;
}

function SetupCopyPartRow({ part, isTicked, disabled, onChange }: SetupCopyPartRowProps) {
  const { t } = useTranslation("eventSetupCopy");
  const format = useFormat();
  const { key, label, copy, kept, mode, unavailable, examples, leftOut } = part;
  // A part of this mode that has things already gets one fixed line instead of the counts, unless
  // it is unavailable: that reason comes first.
  const hasOwn = mode === "only_when_empty" && kept > 0;
  const counts = [
    copy > 0 ? t("preview.adds", { count: copy }) : t("preview.addsNothing"),
    kept > 0 && t("preview.kept", { count: kept }),
  ];
  // Entries that are false or empty are dropped before rendering, as is a hint without a
  // translation. With copy 3 and kept 2, both counts share one line; with kept 0, the first stands
  // alone.
  const lines = [
    t(`parts.${key}.hint`, { defaultValue: "" }),
    unavailable
      ? t([`preview.unavailable.${unavailable}`, "preview.unavailable.other"])
      : hasOwn
        ? t("preview.alreadySet")
        : counts.filter(Boolean).join(" · "),
    examples.length > 0 && t("preview.examples", { names: format.and(examples) }),
    ...Object.entries(leftOut).map(
      ([reason, count]) => count > 0 && t([`leftOut.${reason}`, "leftOut.other"], { count }),
    ),
  ];
  return (
    <li>
      <TwCheckbox
        checked={isTicked && canCopy(part)}
        disabled={disabled || !canCopy(part)}
        onChange={({ target }) => onChange(target.checked)}
        label={<span className="tw:font-medium">{t(`parts.${key}.name`, { defaultValue: label })}</span>}
      />
      <div className="tw:mt-0.5 tw:ml-7 tw:flex tw:flex-col tw:text-sm tw:text-ink-soft">
        {lines.filter(Boolean).map((line) => (
          <span key={String(line)}>{line}</span>
        ))}
      </div>
    </li>
  );
}
