/*
 * Shows the dialog in which a content plan is made or edited; whether `plan` was given decides
 * which. The fields work on their own value shape, where event and asset ids are text, and
 * `valuesOf` translates a plan into it. On submit, `save` translates back and hands the result to
 * one of two writes: `create`, which also keeps the answer in the query cache, or the update
 * shared with the plan view. The plan's lock version travels through the form unseen, so that an
 * update can say which version it was based on.
 */
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { keepAnswer } from "@/kernel/cache/patch";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { EventField } from "@/kernel/pickers/EventPicker";
import { SearchField } from "@/kernel/pickers/SearchSelect";
import { Field, FieldRow } from "@/kit/form/Field";
import { DateField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { showToast } from "@/kit/popups/toast";
import { DraftAccountMultiSelect } from "../accounts/DraftAccountMultiSelect";
import type { SocialPublishingAccount } from "../publish/publishing-accounts";
import {
  assetSource,
  CONTENT_PLAN_OBJECTIVES,
  ContentPlan,
  ContentPlansService,
  PLAN_LIMITS,
  plansPath,
  toAssetOption,
  type ContentPlanDetail,
  type ContentPlanInput,
} from "./content-plan";
import { IDEAS_A_PAGE, planDetailQuery } from "./plan-cache";
import { usePlanUpdate } from "./plan-writes";

/**
 * Differs from the service input where a field needs an empty state: "" means nothing chosen, and
 * `save` replaces it before sending.
 */
interface PlanValues extends Omit<ContentPlanInput, "eventId" | "assetIds" | "objective"> {
  objective: ContentPlan["objective"] | "";
  status: ContentPlan["status"] | "";
  eventId: string;
  assetIds: string[];
  /**
   * No field shows this. It has to come from the same copy of the plan as the other values,
   * otherwise an update would claim a version that the person didn't edit.
   */
  lockVersion: number;
}

/**
 * Takes over just the editable parts of a plan. Event 12 becomes "12", no event becomes "", and
 * assets [3, 8] become ["3", "8"]; account ids stay numbers, as their field works with numbers.
 */
const valuesOf = (plan: ContentPlan): PlanValues => ({
  title: plan.title,
  brief: plan.brief,
  objective: plan.objective,
  status: plan.status,
  eventId: String(plan.eventId ?? ""),
  startsOn: plan.startsOn,
  endsOn: plan.endsOn,
  accountIds: plan.accountIds,
  assetIds: plan.assetIds.map(String),
  lockVersion: plan.lockVersion,
});

interface PlanFormProps {
  brandId: string;
  accounts: SocialPublishingAccount[];
  /** Without it a new plan is made. */
  plan?: ContentPlan;
  /**
   * Called after a create only; saving an existing plan shows a toast instead.
   */
  onCreated?: (plan: ContentPlanDetail) => void;
  onClose: () => void;
}

export function PlanForm({ brandId, accounts, plan, onCreated, onClose }: PlanFormProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan" });
  // Both writes are set up on every render, because hooks can't depend on whether there is a plan;
  // `save` picks the one to run.
  const create = useWrite({
    async write(input: ContentPlanInput, attempt) {
      const created = await ContentPlansService.create(brandId, input, attempt);
      const address = { brandId, planId: String(created.id) };
      // The key has to equal the one that PlanView asks for on its first page, same page size
      // included, or the view wouldn't find this answer when it opens the new plan.
      return keepAnswer(planDetailQuery(address, 1, IDEAS_A_PAGE).queryKey, created);
    },
    refreshes: { path: plansPath(brandId) },
    success: t("saved"),
    failure: t("saveFailed"),
    onSuccess: onCreated,
  });
  // For a new plan the id here is the text "undefined"; `save` doesn't start this write in that
  // case.
  const update = usePlanUpdate(
    { brandId, planId: String(plan?.id) },
    { failure: t("updateFailed"), onSaved: () => showToast(t("updated")) },
  );
  // A sole account is chosen beforehand; with none or several the choice starts empty. Status and
  // lock version are mere fillers here, since `save` leaves them out of a create.
  const blank: PlanValues = {
    title: "",
    brief: "",
    objective: "sell_tickets",
    status: "",
    eventId: "",
    startsOn: "",
    endsOn: "",
    accountIds: accounts.length === 1 ? [accounts[0]!.id] : [],
    assetIds: [],
    lockVersion: 0,
  };

  // Status and lock version are taken out of `values` so that they reach the update but not the
  // create.
  function save({ eventId, assetIds, objective, status, lockVersion, ...values }: PlanValues) {
    // An event of "12" is sent as 12, while "" turns into 0 and then null, meaning no event. An
    // empty objective is sent as "engage".
    const input = {
      ...values,
      objective: objective || "engage",
      eventId: Number(eventId) || null,
      assetIds: assetIds.map(Number),
    };
    // An empty status keeps the one the plan has. The write's result goes back to the dialog that
    // called `save`.
    return plan ? update({ ...input, id: plan.id, status: status || plan.status, lockVersion }) : create(input);
  }

  // The day check compares text, which follows the calendar only for zero-padded dates with the
  // year first; equal days pass. Changing the event empties the chosen files and, through its key,
  // mounts the file search anew for that event. The account limit counts offered and chosen ids
  // together: offered 1 and 2 with 2 and 9 chosen gives 3, so a chosen account that is no longer
  // offered doesn't use up room.
  return (
    <FormDialog<PlanValues>
      size="lg"
      title={t(plan ? "editPlan" : "form.title")}
      submitLabel={plan ? undefined : t("form.save")}
      cancelLabel={t("form.cancel")}
      draftPlace={plan && `content-plan/${plan.id}`}
      initialValues={plan ? valuesOf(plan) : blank}
      valuesOf={(copy) => valuesOf(parse(ContentPlan, copy))}
      validate={({ startsOn, endsOn }) => ({ endsOn: !!endsOn && endsOn < startsOn && t("form.daysTurned") })}
      onSubmit={save}
      onClose={onClose}
    >
      {({ values, set }) => (
        <>
          <TextField name="title" label={t("form.name")} required maxLength={PLAN_LIMITS.title} isFirst />
          <TextAreaField
            name="brief"
            label={t("form.brief")}
            hint={t("form.briefHint")}
            maxLength={PLAN_LIMITS.brief}
          />
          <FieldRow>
            <SelectField
              name="objective"
              label={t("form.objective")}
              options={CONTENT_PLAN_OBJECTIVES.map((value) => ({ value, label: t(`form.objectives.${value}`) }))}
            />
            <EventField
              brandId={brandId}
              name="eventId"
              label={t("form.event")}
              // The files of another event can't be chosen any more.
              onChange={() => set("assetIds", [])}
            />
          </FieldRow>
          {plan && (
            <SelectField
              name="status"
              label={t("columns.status")}
              options={(["draft", "active"] as const).map((value) => ({ value, label: t(`planStatuses.${value}`) }))}
            />
          )}
          <FieldRow>
            <DateField name="startsOn" label={t("form.startsOn")} required />
            <DateField name="endsOn" label={t("form.endsOn")} required />
          </FieldRow>
          {accounts.length > 0 && (
            <Field<number[]> name="accountIds" label={t("form.accounts")}>
              {({ value, set: choose }) => (
                <DraftAccountMultiSelect
                  accounts={accounts}
                  value={value}
                  onChange={choose}
                  // Those that have gone away since don't count.
                  maxSelected={new Set([...accounts.map(({ id }) => id), ...value]).size}
                  mediaKind="photo"
                />
              )}
            </Field>
          )}
          <SearchField
            key={values.eventId}
            isMulti
            name="assetIds"
            label={t("form.assets")}
            source={assetSource(brandId, values.eventId)}
            known={plan?.assets.map(toAssetOption)}
          />
        </>
      )}
    </FormDialog>
  );
}
