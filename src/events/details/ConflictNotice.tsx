/*
 * Shows a notice after a save that met somebody else's changes, with one row for each card whose
 * fields clash. The clashing values come in as a prop and aren't copied into state: taking a row's
 * values writes them into the form, then hands the parent what is left to settle. Once nothing is
 * left, or the notice is dismissed, the parent gets undefined.
 */
import { useEffect, useRef } from "react";
import { useTranslation } from "react-i18next";
import { isObject } from "@/kernel/api/loose-values";
import { htmlToText } from "@/kernel/format/text";
import { useFormat, type Format } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useEventFields } from "../form/useEventFields";
import { toApiClock } from "../form/wall-clock";
import { CARD_NAMES, cardOf } from "./cards/cards";
import type { DetailsField, DetailsValues } from "./details-values";
import { pick } from "./edits";

/**
 * These fields have no text worth showing. They still count towards their card's row, and its
 * button takes them over with the rest.
 */
const UNREADABLE: DetailsField[] = ["owner", "googlePlaceId", "imageURLs", "backgroundURL", "ogImage", "twitterImage"];

/** A value in a few plain words; nothing for switches and the like. */
function inWords(value: unknown, format: Format): string {
  // Lists and objects are read value by value, at any depth: ["Rock", { a: "Jazz" }] becomes "Rock
  // Jazz". As soon as one part has a line break, the parts are joined by line breaks, so that
  // paragraphs don't run together.
  if (Array.isArray(value) || isObject(value)) {
    const texts = Object.values(value).map((each) => inWords(each, format));
    const hasParagraphs = texts.some((text) => text.includes("\n"));
    return texts.join(hasParagraphs ? "\n" : " ").trim();
  }
  if (typeof value !== "string") return "";
  // Only a date followed by "T" is taken for a point in time. A plain "2024-05-01" goes on as
  // ordinary text.
  if (/^\d{4}-\d\d-\d\dT/.test(value)) return format.venueTime(toApiClock(value));
  return htmlToText(value);
}

interface ConflictNoticeProps {
  /** The other person's values of the fields that both changed. */
  overruled: Partial<DetailsValues>;
  /**
   * Gets the values still to be settled, or undefined when there are none.
   */
  onChange: (overruled: Partial<DetailsValues> | undefined) => void;
}

/** Says that somebody else has saved the event, and offers their version of what both changed. */
export function ConflictNotice({ overruled, onChange }: ConflictNoticeProps) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const { isOnlineEvent } = useOpenEvent();
  const { updateFields } = useEventFields<DetailsValues>();
  const box = useRef<HTMLDivElement>(null);
  // Runs on mount alone, so the page doesn't jump again when one row is taken and others stay.
  useEffect(() => void box.current?.scrollIntoView({ block: "center", behavior: "smooth" }), []);

  // Asks whether the key is there, not whether its value is truthy, so a field that the other
  // person emptied still shows up. With no card left, the notice says "merged" instead of
  // "overlap".
  const cards = CARD_NAMES.map((name) => cardOf(name, isOnlineEvent))
    .map((card) => ({ ...card, fields: card.fields.filter((field) => field in overruled) }))
    .filter(({ fields }) => fields.length > 0);

  function takeTheirs(fields: DetailsField[]) {
    updateFields(pick(overruled, fields));
    // With rows of [a, b] and [c], taking the first leaves [c], and taking that one then sends
    // undefined.
    const left = cards.flatMap((card) => card.fields).filter((field) => !fields.includes(field));
    onChange(left.length > 0 ? pick(overruled, left) : undefined);
  }

  return (
    <div ref={box}>
      <Callout role="alert" iconName="warning" onDismiss={() => onChange(undefined)}>
        <p>
          <b className="tw:font-semibold">{t("details.conflict.title")}</b>{" "}
          {t(cards.length ? "details.conflict.overlap" : "details.conflict.merged")}
        </p>
        {cards.map(({ title, fields }) => (
          <div
            key={title}
            className="tw:flex tw:w-full tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-2 tw:rounded-control tw:bg-surface tw:px-3 tw:py-2"
          >
            <div className="tw:min-w-0 tw:grow tw:basis-48">
              <p className="tw:font-medium">{t(title)}</p>
              {/* The last line is cut in half, which shows that there is more where scrollbars are hidden. */}
              <p className="tw:max-h-62.5 tw:overflow-y-auto tw:whitespace-pre-line tw:text-ink-soft">
                {fields
                  .map((field) => !UNREADABLE.includes(field) && inWords(overruled[field], format))
                  .filter(Boolean)
                  .join(" · ")}
              </p>
            </div>
            <Button variant="tertiary" size="xs" onClick={() => takeTheirs(fields)}>
              {t("details.conflict.useTheirs")}
            </Button>
          </div>
        ))}
      </Callout>
    </div>
  );
}
