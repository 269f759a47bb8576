/*
 * Lays out the settings that limit who gets in: invitations, passwords, NFT ownership and age. The
 * card keeps no values itself; each control reads and writes the surrounding form under its field
 * name. Only the invitations switch puts a step between the click and the form. The password list
 * under its toggle differs from the other fields, as its rows are saved on their own and not with
 * the form.
 */
import { useTranslation } from "react-i18next";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { FieldRow } from "@/kit/form/Field";
import { ToggleField } from "@/kit/form/fields";
import { useField } from "@/kit/form/useForm";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { MinimumAgeField } from "../../form/MinimumAgeField";
import { NftAddressFields } from "../../form/NftAddressFields";
import { PasswordList } from "./PasswordList";
import { SettingsCard } from "./SettingsCard";

/** It ends the public sale, so it asks before it goes on. */
function InvitationsOnlySwitch() {
  const { t } = useTranslation("events", { keyPrefix: "eventSettings" });
  const { id, value, set } = useField<boolean>("flagInvitationsOnly");
  const { confirm, dialog } = useConfirm();
  const question = {
    title: t("invitationsOnlyTitle"),
    message: t("invitationsOnlyMessage"),
    confirmLabel: t("invitationsOnly"),
  };
  // Switching off asks nothing: `isOn &&` gives false before `confirm` is called. Switching on
  // waits for the answer and writes that, so the form's value is unchanged while the question is
  // open.
  return (
    <>
      <SwitchField
        id={id}
        label={t("invitationsOnly")}
        checked={value}
        onChange={async (_, isOn) => set(isOn && (await confirm(question)))}
      />
      {dialog}
    </>
  );
}

export function AccessCard() {
  const { t } = useTranslation("events");
  return (
    <SettingsCard title={t("eventSettings.access")} icon="lock" data-walkthrough="event-settings-access-controls">
      <InvitationsOnlySwitch />
      <ToggleField
        name="flagForceAcceptInvitationByEmailHolder"
        label={t("eventSettings.inviteeOnly")}
        hint={t("eventSettings.inviteeOnlyHint")}
      />
      <ToggleField
        name="flagPasswordProtected"
        label={t("eventSettings.passwordProtected")}
        hint={t("eventSettings.passwordProtectedHint")}
      >
        <PasswordList />
      </ToggleField>
      <ToggleField
        name="flagNftOwnershipRequired"
        label={t("nftCard.requireOwnership")}
        hint={t("eventSettings.nftHint")}
      >
        <NftAddressFields />
      </ToggleField>
      <FieldRow>
        <MinimumAgeField />
      </FieldRow>
    </SettingsCard>
  );
}
