/*
 * Edits one need of an item, either a new one or an existing one, in a form that saves nothing
 * itself. The form starts from `need` or from defaults, its fields change the form values, and
 * submitting turns those into a `HireNeedInput` for `onSave`. The list decides which extra field
 * there is: a dressing room for hospitality, the shared toggle for the other lists.
 */
import { Form, SubmitButton } from "@/kernel/form/Form";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { Button } from "@/kit/actions/Button";
import { Field, FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import type { StageRecord } from "../stages";
import { useHireListsFormat } from "../useHireListsFormat";
import type { HireNeed } from "./hire";
import { HireActSelect } from "./HireActSelect";
import { HireDaysSelect } from "./HireDaysSelect";
import type { HireActOption } from "./useHireActs";
import type { HireNeedInput } from "./useHireListsActions";

interface HireNeedEditorProps {
  /** The item that is needed. */
  lineId: string;
  list: string;
  acts: readonly HireActOption[];
  stages: readonly StageRecord[];
  /**
   * The days on offer, not the chosen ones, which are part of the form values.
   */
  days: readonly string[];
  /** Null for a new one. */
  need: HireNeed | null;
  /**
   * When this is left out, no `TellUnsaved` is rendered and the parent learns nothing of open
   * changes.
   */
  onUnsaved?: (isUnsaved: boolean) => void;
  onCancel: () => void;
  /** With the version that the input is based on. */
  onSave: (input: HireNeedInput, version: number) => unknown;
}

/** How many of an item somebody needs, where and when. */
export function HireNeedEditor(props: HireNeedEditorProps) {
  const { lineId, list, acts, stages, days, need, onUnsaved, onCancel, onSave } = props;
  const { t } = useHireListsFormat();
  const isBought = list === "hospitality";
  // Gives `hire-need-qty-new` for a new need and ends in the need's id otherwise, so that fields
  // of different needs never share an element id.
  const idOf = (field: string) => `hire-need-${field}-${need?.id ?? "new"}`;
  return (
    <SurfaceCard>
      <Form
        draftName={`need of ${lineId}`}
        draftPlace={need && `need/${need.id}`}
        initialValues={{
          quantity: (need?.quantity ?? 1) as number | null,
          actId: need?.act?.id ?? null,
          stageId: need?.stageId ?? "",
          days: need?.days ?? [],
          shared: need?.shared ?? true,
          dressingRoom: need?.dressingRoom ?? "",
          version: need?.version ?? 0,
        }}
        onSubmit={({ quantity, actId, stageId, days: chosen, shared, dressingRoom, version }) => {
          // Sends only the field that fits the list, so a hospitality need carries no `shared` and
          // the others no `dressingRoom`. A room of blanks alone is trimmed to nothing and sent as
          // null. The shared toggle is hidden without an act, yet its value is still sent.
          const own = isBought ? { dressingRoom: dressingRoom.trim() || null } : { shared };
          // The select cannot hold null, so the site-wide choice is an empty string in the form
          // and becomes null here.
          const place = { talentBookingId: actId, stageId: stageId || null, days: chosen };
          // The `!` relies on the submit button, which stays disabled while the quantity is empty
          // or below 1. The version is taken from the form values rather than from `need`, so it
          // stays with the input it was read with.
          return onSave({ quantity: quantity!, ...place, ...own }, version);
        }}
      >
        {({ values, patch }) => (
          <>
            {onUnsaved && <TellUnsaved onUnsaved={onUnsaved} />}
            <FieldRow>
              <NumberField name="quantity" id={idOf("qty")} label={t("fields.quantity")} min={1} required isFirst />
              <Field<string | null> name="actId" id={idOf("act")} label={t("fields.act")}>
                {({ id, value }) => (
                  <HireActSelect
                    id={id}
                    acts={acts}
                    value={value}
                    onChange={(actId) => {
                      // Clearing the act finds nothing here, so only `actId` changes and the stage
                      // and days stay as they are. An existing need also keeps its place when its
                      // act is changed.
                      const act = acts.find((each) => each.id === actId);
                      // A new need is where and when its act plays.
                      patch({ actId, ...(!need && act && { stageId: act.stageId ?? "", days: act.days }) });
                    }}
                  />
                )}
              </Field>
              <SelectField
                name="stageId"
                id={idOf("stage")}
                label={t("fields.stage")}
                options={[
                  { value: "", label: t("fields.siteWide") },
                  ...stages.map((stage) => ({ value: stage.id, label: stage.name })),
                ]}
              />
              <Field<string[]> name="days" id={idOf("days")} label={t("fields.days")}>
                {({ id, value, set }) => <HireDaysSelect id={id} days={days} value={value} onChange={set} />}
              </Field>
            </FieldRow>
            {isBought && <TextField name="dressingRoom" id={idOf("room")} label={t("fields.dressingRoom")} />}
            {!isBought && values.actId && (
              <ToggleField name="shared" label={t("fields.shared")} hint={t("fields.sharedHint")} />
            )}
            <div className="tw:flex tw:justify-end tw:gap-2">
              <Button variant="tertiary" onClick={onCancel}>
                {t("actions.cancel")}
              </Button>
              <SubmitButton disabled={!(values.quantity && values.quantity >= 1)}>{t("actions.save")}</SubmitButton>
            </div>
          </>
        )}
      </Form>
    </SurfaceCard>
  );
}
