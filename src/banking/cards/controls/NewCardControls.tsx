/*
 * Renders the event, preset and limit fields of a card draft, with a summary and a panel for the
 * finer controls. All of it works on one shared form: choosing a preset rebuilds the controls
 * through applyCardPreset, and the event's end supplies the last day for the crew preset. That end
 * reaches the form either from a pick in the event field or, for a draft that already names an
 * event, from a fresh read of that event.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { useForm } from "@/kit/form/useForm";
import { SelectableTile } from "@/kit/inputs/SelectableTile";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { BankingEventField } from "../../events/BankingEventField";
import type { SharedCardValues } from "../card-requests";
import { applyCardPreset, CARD_PRESETS, type CardPreset } from "./card-controls";
import { CardControlsEditor, CardLimitFields, FieldGroup } from "./CardControlsEditor";
import { CardControlsSummary } from "./CardControlsSummary";

interface PickerProps {
  value: CardPreset;
  onChange: (preset: CardPreset) => void;
  disabled?: boolean;
  "data-walkthrough"?: string;
}

function CardPresetPicker({ value, onChange, ...group }: PickerProps) {
  const { t } = useTranslation("vaultCards", { keyPrefix: "presets" });
  return (
    <fieldset aria-label={t("title")} className="tw:grid tw:min-w-0 tw:gap-3 tw:sm:grid-cols-2" {...group}>
      {CARD_PRESETS.map((id) => (
        <SelectableTile
          key={id}
          selected={id === value}
          className="tw:flex-col tw:items-start tw:gap-1"
          onClick={() => onChange(id)}
        >
          <span className="tw:font-medium">{t(`${id}.name`)}</span>{" "}
          <span className="tw:text-sm tw:text-ink-soft">{t(`${id}.body`)}</span>
        </SelectableTile>
      ))}
    </fieldset>
  );
}

interface Props {
  brandId: string;
  currencies: readonly string[];
  anchors: { presets: string; adjust?: string };
}

/** The event, preset and controls of one new card or of many. */
export function NewCardControls({ brandId, currencies, anchors }: Props) {
  const { t } = useTranslation(["vaultCards", "vaultPayments"]);
  const { values, patch, set, isSubmitting } = useForm<SharedCardValues>();
  // The current controls go in, so an amount already typed survives a change of preset if the new
  // preset uses it.
  const controlsFor = (preset: CardPreset, endAt: string) =>
    applyCardPreset(preset, values.controls, { event: { endAt } });
  // Asks for the crew day whatever preset is chosen; it is "" with no end or once that day has
  // passed.
  const lastDayFor = (endAt: string) => controlsFor("crew", endAt).activeTo;

  // The event of a draft may have moved since it was chosen.
  const [isPicked, setPicked] = useState(false);
  // Looks the event up only until one is picked here, because a pick brings its own end.
  const endNow = useEvent(isPicked ? null : values.linked_event).data?.endDate;
  const takeEnd = useEffectEvent((endAt: string) => {
    // Compares with the old end before storing the new one, so a date typed by hand is kept. If
    // the end moves from 10 to 14 June, an untouched 12 June becomes 16 June, while a typed 20
    // June stays.
    const isOfEvent = values.controls.activeTo === lastDayFor(values.linked_event_end);
    set("linked_event_end", endAt);
    if (values.preset === "crew" && isOfEvent) set("controls.activeTo", lastDayFor(endAt));
  });
  // Depends on the end alone; takeEnd reads the latest form values without making each edit rerun
  // this.
  useEffect(() => {
    if (endNow) takeEnd(endNow);
  }, [endNow]);

  return (
    <>
      <BankingEventField
        name="linked_event"
        brandId={brandId}
        label={t("vaultPayments:cards.create.eventLabel")}
        onPick={(event) => {
          // Clearing the event stores "", which under the crew preset also empties the last day.
          const endAt = event?.endAt ?? "";
          setPicked(true);
          set("linked_event_end", endAt);
          if (values.preset === "crew") set("controls.activeTo", lastDayFor(endAt));
        }}
      />
      <FieldGroup title={t("presets.title")}>
        <CardPresetPicker
          value={values.preset}
          onChange={(preset) => patch({ preset, controls: controlsFor(preset, values.linked_event_end) })}
          disabled={isSubmitting}
          data-walkthrough={anchors.presets}
        />
      </FieldGroup>
      <FieldGroup title={t("controls.limits.title")}>
        <CardLimitFields currencies={currencies} />
      </FieldGroup>
      <CardControlsSummary draft={values.controls} />
      <DisclosurePanel title={t("controls.adjust")} data-walkthrough={anchors.adjust}>
        <CardControlsEditor />
      </DisclosurePanel>
    </>
  );
}
