/*
 * Two dialogs that post a new engagement between a collective and a host: in one the collective
 * picks the host, in the other the host finds the collective by its code first. Both start from
 * the same terms without commission, show the same commission fields and send through the same
 * write hook, so the request body is shaped in one place. The path prop is the address posted to
 * and also one of the paths refreshed afterwards. The commission fields read and write the
 * surrounding form, so they must be rendered inside a FormDialog.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus, ShownFailure } from "@/kernel/api/failures";
import { readAnswer, toSnakeCase } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Field, FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { Collective, COMMISSION_TYPES, HOST_TYPES, type Engagement, type HostType } from "./collective";
import { HostPicker } from "./HostPicker";

/**
 * The value may be null because the form starts without one and clears it when its unit changes.
 */
type Terms = Pick<Engagement, "commissionType" | "commissionBase"> & { commissionValue: number | null };
/**
 * Spread into the blank values of both dialogs. The base is filled in from the start, so its hint
 * has a text to look up as soon as a percentage is chosen.
 */
const NO_COMMISSION: Terms = { commissionType: "none", commissionValue: null, commissionBase: "net" };

interface EngagementDialogProps {
  path: string;
  onClose: () => void;
}

/**
 * Shows a value field for every type except none, and the net or gross choice for a percentage
 * alone. A percentage is capped at 100, while other values have no upper limit.
 */
function CommissionFields() {
  const { t } = useTranslation("collectives", { keyPrefix: "commission" });
  const { values, set } = useForm<Terms>();
  const { commissionType, commissionBase } = values;
  // Taken at render, so the type's onChange still sees the old choice here. Going from percentage
  // to another type, or back, clears the value; a change between two types that aren't percentages
  // keeps it.
  const isShare = commissionType === "percentage";
  return (
    <>
      <SelectField
        name="commissionType"
        label={t("label")}
        options={COMMISSION_TYPES.map((value) => ({ value, label: t(`type.${value}`) }))}
        // 10% isn't 10 pounds a ticket.
        onChange={(chosen) => isShare !== (chosen === "percentage") && set("commissionValue", null)}
      />
      {commissionType !== "none" && (
        <FieldRow>
          <NumberField
            name="commissionValue"
            label={t(isShare ? "percentLabel" : "valueLabel")}
            hint={!isShare && t("valueHint")}
            required={t("valueRequired")}
            decimals={2}
            min={0.01}
            max={isShare ? 100 : undefined}
          />
          {isShare && (
            <SelectField
              name="commissionBase"
              label={t("baseLabel")}
              hint={t(`baseHint.${commissionBase}`)}
              options={["net", "gross"].map((value) => ({ value, label: t(`base.${value}`) }))}
            />
          )}
        </FieldRow>
      )}
    </>
  );
}

/**
 * Values is the calling dialog's whole form, so its own fields, such as hostId or code, go out
 * next to the terms.
 */
function useEngage<Values extends Terms>(path: string, success: string) {
  return useWrite({
    // The value is taken out and put back only when there is a commission, because spreading false
    // adds nothing. With type none the body therefore has no value key at all, rather than a null,
    // though the base is still sent.
    write: ({ commissionValue, ...values }: Values, attempt) =>
      apiClient.post(
        path,
        toSnakeCase({ ...values, ...(values.commissionType !== "none" && { commissionValue }) }),
        attempt,
      ),
    refreshes: { path: [path, "collectives"] },
    success,
  });
}

/** A collective offers to sell for a host. */
export function EngageHostDialog({ path, onClose }: EngagementDialogProps) {
  const { t } = useTranslation("collectives", { keyPrefix: "engage" });
  // The cast keeps hostType from widening to string, and the write takes its type from this
  // object. Choosing another host type empties hostId, since an id picked among hosts of one type
  // means nothing for another.
  const blank = { hostType: "event" as HostType, hostId: "", ...NO_COMMISSION };
  const engage = useEngage<typeof blank>(path, t("done"));
  return (
    <FormDialog
      title={t("title")}
      submitLabel={t("submit")}
      draftName={false}
      initialValues={blank}
      onSubmit={engage}
      onClose={onClose}
    >
      {({ values: { hostType }, set }) => (
        <>
          <p className="tw:text-ink-soft">{t("explain")}</p>
          <SelectField
            name="hostType"
            label={t("hostType")}
            options={HOST_TYPES.map((value) => ({ value, label: t(`types.${value}`) }))}
            onChange={() => set("hostId", "")}
          />
          <Field<string> name="hostId" label={t(`types.${hostType}`)} required={t("hostRequired")}>
            {({ id, value, set: choose }) => <HostPicker {...{ id, hostType, value }} onChange={choose} />}
          </Field>
          <CommissionFields />
        </>
      )}
    </FormDialog>
  );
}

/** A host invites a collective by its code, and sees whom before anything is sent. */
export function InviteCollectiveDialog({ path, onClose }: EngagementDialogProps) {
  const { t } = useTranslation("collectives", { keyPrefix: "host" });
  const blank = { code: "", ...NO_COMMISSION };
  const invite = useEngage<typeof blank>(path, t("invited"));
  // Decides which step the dialog is in. While unset, submitting looks the code up and keeps the
  // dialog open; once set, submitting sends the invitation. The code field isn't shown in the
  // second step, so the code can't drift from the collective named there; changing it means
  // clearing this first.
  const [found, setFound] = useState<Collective>();
  // Must reject on failure: keepEditing is chained to its success. The code is trimmed and encoded
  // to stay a single path segment, so " AB/1 " is asked for as "AB%2F1".
  async function lookUp(code: string) {
    try {
      setFound(readAnswer(Collective, await apiClient.get(`collective-codes/${encodeURIComponent(code.trim())}`)));
    } catch (failure) {
      // An unknown code is an ordinary typing mistake and is shown at the code field. Other
      // failures go on unchanged.
      throw failureStatus(failure) === 404 ? new ShownFailure(t("codeNotFound"), { field: "code" }) : failure;
    }
  }
  return (
    <FormDialog
      title={t("inviteTitle")}
      submitLabel={t(found ? "send" : "lookUp")}
      draftName={false}
      initialValues={blank}
      onSubmit={(values, { keepEditing }) => (found ? invite(values) : lookUp(values.code).then(keepEditing))}
      onClose={onClose}
    >
      {found ? (
        <>
          <Callout iconName="tick-circle">
            <p>
              {t("invitingLabel")} <strong>{found.name}</strong>
            </p>
            <Button variant="tertiary" size="xs" fitContent onClick={() => setFound(undefined)}>
              {t("changeCode")}
            </Button>
          </Callout>
          <CommissionFields />
          <p className="tw:text-sm tw:text-ink-soft">{t("afterInviteNote")}</p>
        </>
      ) : (
        <>
          <p className="tw:text-ink-soft">{t("explain")}</p>
          <TextField
            name="code"
            label={t("codeLabel")}
            placeholder={t("codePlaceholder")}
            hint={t("codeHelp")}
            required={t("codeRequired")}
            isFirst
          />
        </>
      )}
    </FormDialog>
  );
}
