/*
 * Renders a field with its value, confidence and source, and below them the values that it had
 * before. Both components here turn raw values into text by the same `type`, so an earlier value
 * is formatted by the field's present type. Each row remembers for itself whether its history is
 * open, while restoring is left to the caller.
 */
import { History } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import type { FieldValueType } from "@/workspace/field-records";
import type { FieldValue } from "@/workspace/field-values";
import { ConfidenceBadge } from "./ConfidenceBadge";
import { SourceLink } from "./SourceLink";
import { useFieldWords } from "./useFieldWords";

/** What the field said before somebody chose another reading. */
export interface EarlierValue {
  /**
   * Serves as the React key, so it has to be unique among the earlier values of a field.
   */
  id: string;
  value: unknown;
  sourceDocumentName?: string | null;
  /**
   * A fraction of 1: 0.874 is shown as 87 percent. Only a number is shown, so 0 appears and null
   * doesn't.
   */
  confidence?: number | null;
  /** When another took its place. */
  supersededAt: string;
}

interface FieldValueRowProps {
  label: string;
  type: FieldValueType;
  /**
   * Without it the row says that the field isn't set, and shows neither confidence nor source.
   */
  value?: Pick<FieldValue, "value" | "confidence" | "sourceDocumentId">;
  /** Two documents disagree, and nobody has chosen. */
  needsReview?: boolean;
  /**
   * True unless given. If false, a field without text gives no row at all, so its earlier values
   * aren't shown either.
   */
  showWhenEmpty?: boolean;
  earlierValues?: readonly EarlierValue[];
  /** Makes an earlier value hold again. */
  onRestore?: (earlier: EarlierValue) => void;
}

/**
 * Types that take both columns of the grid from the `sm` width up; below it each field has the
 * full width anyway.
 */
const WIDE: FieldValueType[] = ["textarea", "rich_text", "json"];

/** One field of a record: its value, and where that comes from. It stands in a grid of up to two columns. */
export function FieldValueRow(props: FieldValueRowProps) {
  const { label, type, value, needsReview, showWhenEmpty = true, earlierValues = [], onRestore } = props;
  const { t } = useTranslation("eventManagement");
  const { valueText } = useFieldWords();
  // The text decides whether the field is set, not the value: whatever `valueText` turns into an
  // empty string is treated as unset. The hooks stay above the early return because React needs
  // them called in the same order on each render.
  const text = valueText(value?.value, type);
  if (!text && !showWhenEmpty) return null;
  return (
    <div className={cn("tw:min-w-0", WIDE.includes(type) && "tw:sm:col-span-2")}>
      <div className="tw:text-sm tw:text-ink-soft">{label}</div>
      <div className={cn("tw:wrap-anywhere tw:whitespace-pre-line", !text && "tw:text-ink-faint")}>
        {text || t("fields.notSet")}
      </div>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1">
        {value && <ConfidenceBadge confidence={value.confidence} />}
        {needsReview && <span className="tw:text-sm tw:text-caution">{t("importedDetails.needsReview")}</span>}
        {value?.sourceDocumentId && <SourceLink documentId={value.sourceDocumentId} />}
      </div>
      {earlierValues.length > 0 && <FieldValueHistory type={type} values={earlierValues} onRestore={onRestore} />}
    </div>
  );
}

interface FieldValueHistoryProps {
  type: FieldValueType;
  values: readonly EarlierValue[];
  /**
   * Left out, the history can be read but has no buttons.
   */
  onRestore?: (earlier: EarlierValue) => void;
}

/**
 * Under each earlier value stands a line of document name, confidence and time of replacement.
 * Missing parts are filtered out before the join, so a value without a name starts with its
 * confidence and no stray dot.
 */
function FieldValueHistory({ type, values, onRestore }: FieldValueHistoryProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "importedDetails" });
  const { valueText } = useFieldWords();
  const format = useFormat();
  // Closed at first; the list is rendered only while open, though the button gives the count
  // either way.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button
        size="fit-compact"
        variant="ghost"
        aria-expanded={isOpen}
        startIcon={<History aria-hidden size={14} />}
        onClick={() => setOpen(!isOpen)}
      >
        {t("earlierValues", { count: values.length })} {isOpen ? "▾" : "▸"}
      </Button>
      {isOpen && (
        <ul className="tw:mt-1 tw:flex tw:flex-col tw:gap-2 tw:border-l tw:border-line tw:py-1 tw:pl-3">
          {values.map((earlier) => (
            <li key={earlier.id}>
              <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3">
                {valueText(earlier.value, type, true) || <em className="tw:text-ink-faint">{t("noValue")}</em>}
                {onRestore && (
                  <Button size="xxs" variant="tertiary" data-confirms onClick={() => onRestore(earlier)}>
                    {t("restore")}
                  </Button>
                )}
              </div>
              <div className="tw:text-sm tw:text-ink-soft">
                {[
                  earlier.sourceDocumentName,
                  typeof earlier.confidence === "number" &&
                    t("confidence", { percent: Math.round(earlier.confidence * 100) }),
                  t("replacedOn", { when: format.moment(earlier.supersededAt) }),
                ]
                  .filter(Boolean)
                  .join(" · ")}
              </div>
            </li>
          ))}
        </ul>
      )}
    </>
  );
}
