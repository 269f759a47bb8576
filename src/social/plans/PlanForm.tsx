import { useTranslation } from "react-i18next";
import { keepAnswer } from "@/kernel/cache/patch";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { EventField } from "@/kernel/pickers/EventPicker";
import { SearchField } from "@/kernel/pickers/SearchSelect";
import { Field, FieldRow } from "@/kit/form/Field";
import { DateField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { DraftAccountMultiSelect } from "../DraftAccountMultiSelect";
import type { SocialPublishingAccount } from "../publish/publishing-accounts";
import {
  assetSource,
  CONTENT_PLAN_OBJECTIVES,
  ContentPlansService,
  PLAN_LIMITS,
  plansPath,
  type ContentPlan,
  type ContentPlanDetail,
  type ContentPlanInput,
} from "./content-plan";
import { IDEAS_A_PAGE, planDetailQuery } from "./plan-cache";

interface PlanValues extends Omit<ContentPlanInput, "eventId" | "assetIds" | "objective"> {
  objective: ContentPlan["objective"] | "";
  eventId: string;
  assetIds: string[];
}

interface PlanFormProps {
  brandId: string;
  accounts: SocialPublishingAccount[];
  onCreated: (plan: ContentPlanDetail) => void;
  onClose: () => void;
}

export function PlanForm({ brandId, accounts, onCreated, onClose }: PlanFormProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan" });
  const create = useWrite({
    async write(input: ContentPlanInput, attempt) {
      const created = await ContentPlansService.create(brandId, input, attempt);
      const plan = { brandId, planId: String(created.id) };
      return keepAnswer(planDetailQuery(plan, 1, IDEAS_A_PAGE).queryKey, created);
    },
    refreshes: { path: plansPath(brandId) },
    success: t("saved"),
    failure: t("saveFailed"),
    onSuccess: onCreated,
  });
  const initialValues: PlanValues = {
    title: "",
    brief: "",
    objective: "sell_tickets",
    eventId: "",
    startsOn: "",
    endsOn: "",
    accountIds: accounts.length === 1 ? [accounts[0]!.id] : [],
    assetIds: [],
  };
  return (
    <FormDialog<PlanValues>
      size="lg"
      title={t("form.title")}
      submitLabel={t("form.save")}
      cancelLabel={t("form.cancel")}
      initialValues={initialValues}
      validate={({ startsOn, endsOn }) => ({ endsOn: !!endsOn && endsOn < startsOn && t("form.daysTurned") })}
      onSubmit={({ eventId, assetIds, objective, ...values }) =>
        create({
          ...values,
          objective: objective || "engage",
          eventId: Number(eventId) || null,
          assetIds: assetIds.map(Number),
        })
      }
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
                  maxSelected={accounts.length}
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
          />
        </>
      )}
    </FormDialog>
  );
}
