/*
 * Renders the form that makes a new campaign for one brand and hands the created record to
 * `onCreated`. The brand's accounts are narrowed to active ones with the `directMessages`
 * capability, and the form starts from `NEW_CAMPAIGN`. On submit the values pass through
 * `campaignBody` into one POST, and the answer is read as a `SocialCampaign`. Choosing another
 * account also empties the post, comments and groups, since these belong to the former account.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useClientName } from "@/kernel/client-name";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { EventField } from "@/kernel/pickers/EventPicker";
import { Field } from "@/kit/form/Field";
import { DateField, RadioField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { filterAccountsByCapabilities, useSocialAccounts } from "../accounts/social-accounts";
import { SocialAccountSelector } from "../accounts/SocialAccountSelector";
import { CAMPAIGN_TYPES, campaignsPath, SocialCampaign } from "./campaign";
import { campaignBody, checkCampaign, NEW_CAMPAIGN, NO_TARGETS, type SocialCampaignFormValues } from "./campaign-form";
import { CampaignMessageFields } from "./CampaignMessageFields";
import { CampaignTargetingFields } from "./CampaignTargetingFields";

interface CreateCampaignDialogProps {
  brandId: string;
  /**
   * Receives the campaign as read from the server's answer, not the form's values.
   */
  onCreated: (campaign: SocialCampaign) => void;
  onClose: () => void;
}

/** Makes a campaign as a draft: nothing is sent before somebody starts it. */
export function CreateCampaignDialog({ brandId, onCreated, onClose }: CreateCampaignDialogProps) {
  const { t } = useTranslation("socialCampaigns");
  // Two readers of one namespace: `form("type")` looks up `create.type`, while `t` reaches keys
  // outside that prefix, such as `types.*` and `toast.*`.
  const { t: form } = useTranslation("socialCampaigns", { keyPrefix: "create" });
  const clientName = useClientName();
  const accounts = useSocialAccounts(brandId);
  // Empty while the accounts load as well as when none fits. The link to the accounts page
  // therefore also asks for `accounts.data`; without that it would show during loading.
  const able = filterAccountsByCapabilities(accounts.data ?? [], ["directMessages"]).filter(
    ({ status }) => status === "active",
  );
  const create = useWrite({
    write: async (values: SocialCampaignFormValues, attempt) =>
      readAnswer(SocialCampaign, await apiClient.post(campaignsPath(brandId), campaignBody(values), attempt)),
    refreshes: { path: campaignsPath(brandId) },
    success: t("toast.created"),
    failure: t("toast.createFailed"),
  });
  // `checkCampaign` names only fields with a problem, so `{ scheduledAt: "past" }` becomes the
  // text under `create.problems.past`, and sound values give an empty object.
  const problemsOf = (values: SocialCampaignFormValues) =>
    Object.fromEntries(
      Object.entries(checkCampaign(values)).map(([field, problem]) => [field, form(`problems.${problem}`)]),
    );
  // A sole able account is chosen in advance; with none or several, `accountId` begins as null.
  // Picking the account that is already chosen patches nothing, so the targets chosen under it
  // survive. `onCreated` waits for the write and isn't called if that rejects.
  return (
    <FormDialog<SocialCampaignFormValues>
      size="lg"
      title={t("newCampaign")}
      submitLabel={form("submit")}
      initialValues={{ ...NEW_CAMPAIGN, accountId: able.length === 1 ? able[0]!.id : null }}
      validate={problemsOf}
      onSubmit={async (values) => onCreated(await create(values))}
      onClose={onClose}
    >
      {({ patch }) => (
        <>
          <TextField name="name" label={form("name")} hint={form("nameHint")} required />
          <RadioField
            name="campaignType"
            label={form("type")}
            options={CAMPAIGN_TYPES.map((value) => ({
              value,
              label: t(`types.${value}`),
              description: t(`typeDescriptions.${value}`, { clientName }),
            }))}
          />
          <Field<number | null> name="accountId" label={form("account")} required>
            {({ value }) =>
              accounts.data && !able.length ? (
                <Link className="tw:link" to={`/brand/${brandId}/social/accounts`}>
                  {form("noAccounts")}
                </Link>
              ) : (
                <SocialAccountSelector
                  accounts={able}
                  value={value}
                  ariaLabel={form("account")}
                  onChange={(accountId) => accountId !== value && patch({ accountId, ...NO_TARGETS })}
                />
              )
            }
          </Field>
          <CampaignTargetingFields brandId={brandId} />
          <EventField name="eventId" brandId={brandId} label={form("event")} hint={form("eventHint")} />
          <CampaignMessageFields brandId={brandId} />
          <TextField name="destinationUrl" label={form("destination")} hint={form("destinationHint")} inputMode="url" />
          <DateField
            name="scheduledAt"
            label={form("schedule")}
            hint={form("scheduleHint")}
            withTime
            usualTime="10:00"
            minDate={new Date()}
          />
        </>
      )}
    </FormDialog>
  );
}
