/*
 * Edits an account's scope, inbox and publishing settings in one form. `settingsOf` flattens the
 * account into form values, with ids as text for the pickers, and `write` builds the nested update
 * from them again. A stored copy of the account takes the same way in, through
 * `readSocialAccount`, so both kinds of values have one shape.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { EventField } from "@/kernel/pickers/EventPicker";
import { RadioField, ToggleField } from "@/kit/form/fields";
import { sentences } from "@/kit/values/sentences";
import {
  accountsPath,
  readSocialAccount,
  socialAccountOptionLabel,
  type AutoReplyMode,
  type SocialAccount,
} from "./social-accounts";
import { SocialAccountsService } from "./account-service";
import { ConciergeField } from "./known-choice-fields";
import { RepresentsField, toScope } from "./RepresentsField";

/**
 * Null and 0 both become the empty choice: 12 gives "12", null gives "".
 */
const textOf = (id: number | null) => (id ? String(id) : "");

/**
 * The result's type is also what `write` accepts, so a field added here reaches the server only
 * once it is added to the update there too.
 */
const settingsOf = ({ lockVersion, scopeType, inboxSettings, requiresApproval, ...account }: SocialAccount) => ({
  lockVersion,
  scopeType,
  eventId: textOf(account.eventId),
  venueId: textOf(account.venueId),
  seriesId: textOf(account.seriesId),
  bridgeEnabled: inboxSettings.bridgeEnabled,
  autoReplyMode: inboxSettings.autoReplyMode,
  eventIdHint: textOf(inboxSettings.eventIdHint),
  conciergeWidgetId: textOf(inboxSettings.conciergeWidgetId),
  requiresApproval,
});

interface AccountSettingsDialogProps {
  brandId: string;
  /**
   * Gives the starting values, and stands in when a stored copy can't be read.
   */
  account: SocialAccount;
  onClose: () => void;
}

export function AccountSettingsDialog({ brandId, account, onClose }: AccountSettingsDialogProps) {
  const { t } = useTranslation("socialAccounts", { keyPrefix: "settings" });
  // The failure text lies outside `settings`, and the account's label takes its words from the
  // `social` catalogue, hence three translators.
  const { t: texts } = useTranslation("socialAccounts");
  const { t: social } = useTranslation("social");
  // `lockVersion` comes from the form's values, not from the `account` prop, so the version sent
  // is the one those values were read with. The ids turn back into numbers: "12" gives 12, while
  // "" gives 0 and so null. The update has every setting in it, also those whose fields are hidden
  // at the time.
  const save = useWrite({
    write: (values: ReturnType<typeof settingsOf>, attempt) =>
      SocialAccountsService.update(
        brandId,
        account.id,
        {
          lockVersion: values.lockVersion,
          ...toScope(values),
          inboxSettings: {
            bridgeEnabled: values.bridgeEnabled,
            autoReplyMode: values.autoReplyMode,
            eventIdHint: Number(values.eventIdHint) || null,
            conciergeWidgetId: Number(values.conciergeWidgetId) || null,
          },
          publishingSettings: { requireApproval: values.requiresApproval },
        },
        attempt,
      ),
    refreshes: { path: accountsPath(brandId) },
    success: t("saved"),
    failure: texts("toasts.saveFailed"),
  });
  // The four scope fields are named as one group in `undivided`, since an id means something only
  // beside its `scopeType`. The bridge's further fields show only while it is on, and the
  // concierge only while replies aren't off. The extra hint on approval compares the form with the
  // saved account, so it appears when approval is being switched on, not where it was on before.
  return (
    <FormDialog
      title={t("title", { name: socialAccountOptionLabel(account, social) })}
      draftPlace={`social-account/${account.id}`}
      initialValues={settingsOf(account)}
      valuesOf={(copy) => settingsOf(readSocialAccount(copy) ?? account)}
      undivided={[["scopeType", "eventId", "venueId", "seriesId"]]}
      onSubmit={save}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <RepresentsField brandId={brandId} />
          <ToggleField name="bridgeEnabled" label={t("bridge")} hint={t("bridgeHelp")} />
          {values.bridgeEnabled && (
            <>
              <RadioField<AutoReplyMode>
                name="autoReplyMode"
                label={t("autoReply.label")}
                options={(["off", "draft", "auto"] as const).map((mode) => ({
                  value: mode,
                  label: t(`autoReply.${mode}`),
                  description: t(`autoReply.${mode}Help`),
                }))}
              />
              {values.autoReplyMode !== "off" && <ConciergeField name="conciergeWidgetId" brandId={brandId} />}
              <EventField name="eventIdHint" label={t("eventHint")} hint={t("eventHintHelp")} brandId={brandId} />
            </>
          )}
          {account.capabilities.publishing && (
            <ToggleField
              name="requiresApproval"
              label={t("requiresApproval")}
              hint={sentences(
                t("requiresApprovalHelp"),
                values.requiresApproval && !account.requiresApproval && t("scheduledUnchecked"),
              )}
            />
          )}
        </>
      )}
    </FormDialog>
  );
}
