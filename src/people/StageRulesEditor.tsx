import { useTranslation } from "react-i18next";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxGroupField, NumberField, TimeField } from "@/kit/form/fields";

interface StageRulesEditorProps {
  /** Where the stage lies in the form around it, such as "stages.2."; nowhere deeper unless given. */
  path?: string;
  /** Starts the fields' ids, where a page shows several stages. */
  idPrefix: string;
  /** In minutes. */
  defaultChangeover?: number;
  /** The event's days, where the stage may be shut on some. */
  days?: { value: string; label: string }[];
}

const LONGEST_CHANGEOVER = 240;

/** What the running order keeps to on one stage. Needs the `eventRunningOrder` catalogue. */
export function StageRulesEditor({ path = "", idPrefix, defaultChangeover = 15, days }: StageRulesEditorProps) {
  const { t } = useTranslation("eventRunningOrder", { keyPrefix: "stageFields" });
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <NumberField
        name={`${path}minChangeoverMinutes`}
        id={`${idPrefix}-changeover`}
        label={t("changeover")}
        hint={t("changeoverHint", { count: defaultChangeover })}
        placeholder={String(defaultChangeover)}
        max={LONGEST_CHANGEOVER}
      />
      <FieldRow>
        <TimeField name={`${path}opensAt`} id={`${idPrefix}-opens`} label={t("opens")} hint={t("opensHint")} />
        <TimeField
          name={`${path}closesAt`}
          after={`${path}opensAt`}
          id={`${idPrefix}-closes`}
          label={t("closes")}
          hint={t("closesHint")}
        />
      </FieldRow>
      {days && <CheckboxGroupField name={`${path}closedDays`} label={t("closedDays")} options={days} />}
    </div>
  );
}
