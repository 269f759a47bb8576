/*
 * Puts an event's wallet pass settings into a card, with the options nested in the toggle that
 * turns passes on, and the operations on issued passes below. The fields read and write the shared
 * settings form by name, while the operations act on the server at once. The card links the two:
 * when revoking also disables the feature, it brings an edited form into line.
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { clockTime, HOUR } from "../../form/wall-clock";
import { SettingsCard } from "../cards/SettingsCard";
import type { Settings } from "../settings-values";
import { WalletPassOperations } from "./WalletPassOperations";

export function WalletPassesCard() {
  const { t } = useTranslation("events", { keyPrefix: "eventSettings.wallet" });
  const event = useOpenEvent();
  const format = useFormat();
  // Needed for two things beyond the named fields: reading the release hours as they are typed,
  // and switching walletPassesEnabled off after a revocation. The latter is limited to a form with
  // edits, whose values would otherwise still show the passes as on.
  const form = useForm<Settings>();
  const { startDate, checkInStart } = event;
  const hours = form.values.walletBarcodeReleaseHours;
  // True when the barcode would appear only after check-in has begun. For a start at 20:00 and 3
  // hours, the release is at 17:00: check-in from 16:00 brings up the warning with that time, but
  // check-in from 17:00 doesn't, as equal times are fine. Empty or zero hours skip the comparison
  // and leave the ordinary hint.
  const hasDoorsFirst = !!hours && clockTime(startDate) - hours * HOUR > clockTime(checkInStart);
  return (
    <SettingsCard title={t("title")} icon="devices" data-walkthrough="event-settings-wallet-passes">
      <ToggleField name="walletPassesEnabled" label={t("enabled")}>
        <FieldRow>
          <ToggleField name="walletAppleEnabled" label={t("apple")} />
          <ToggleField name="walletGoogleEnabled" label={t("google")} />
          <ToggleField name="walletPassAutoUpdate" label={t("autoUpdate")} />
          <ToggleField name="walletRotatingBarcode" label={t("rotating")} hint={t("rotatingHint")} />
          <TextField name="walletPassLinkLabel" label={t("linkLabel")} hint={t("linkLabelHint")} />
          <TextField name="walletPassLinkUrl" type="url" label={t("linkUrl")} placeholder="https://" />
          <NumberField
            name="walletBarcodeReleaseHours"
            label={t("releaseHours")}
            hint={hasDoorsFirst ? t("doorsOpenBefore", { time: format.clock(checkInStart) }) : t("releaseHoursHint")}
          />
        </FieldRow>
      </ToggleField>
      <WalletPassOperations
        eventId={event.id}
        // A form without edits follows the event by itself.
        onWalletPassesTurnedOff={() => form.isDirty && form.set("walletPassesEnabled", false)}
      />
    </SettingsCard>
  );
}
