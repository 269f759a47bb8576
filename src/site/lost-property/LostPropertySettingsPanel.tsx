/*
 * Shows and changes how long found things are kept, and opens or closes the public page for
 * reports. The two settings are saved apart: the days on submit, the switch at once, each sending
 * its own field along with the `version` that was last loaded. When the public page is on and has
 * a key, its address is shown as text and as a QR code.
 */
import { useQuery } from "@tanstack/react-query";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { layOver } from "@/kernel/form/form-values";
import { shareableAddressOf } from "@/kernel/shareable-address";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { QrCode } from "@/kit/display/QrCode";
import { NumberField } from "@/kit/form/fields";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { LoadState } from "@/kit/status/LoadState";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useLostPropertyLabels } from "./useLostPropertyLabels";
import { settingsQuery, useLostPropertyActions, type LostPropertySettings } from "./lost-property";

/** How long found things are kept, and whether anybody can report what they have lost. */
export function LostPropertySettingsPanel() {
  const { eventId } = useWorkspace();
  // `Settings` is drawn from loaded data alone, so its form can take `disposalDays` as its initial
  // value without an empty state of its own.
  return <LoadState of={useQuery(settingsQuery(eventId))}>{(settings) => <Settings settings={settings} />}</LoadState>;
}

function Settings({ settings }: { settings: LostPropertySettings }) {
  const { t } = useLostPropertyLabels();
  const { eventId, canManage } = useWorkspace();
  // Shared by the form and the switch. While it is pending the switch is disabled, so a second
  // change can't leave with a version that the first is about to replace.
  const { updateSettings } = useLostPropertyActions(eventId);
  const { disposalDays, publicReportsEnabled, publicKey, version } = settings;
  // Without a key there is no address, and the block with the link and the code stays away. The
  // key is encoded so that a slash or a question mark in it can't change the path.
  const address = publicKey && shareableAddressOf(`/lost-property/${encodeURIComponent(publicKey)}`);
  return (
    <div className="tw:flex tw:max-w-[560px] tw:flex-col tw:gap-6">
      {/* Without the version, which the switch below changes: what is typed here outlives that. */}
      <Form<{ disposalDays: number | null }>
        draftName={false}
        initialValues={{ disposalDays }}
        onSubmit={async (values, { saved }) => {
          // Lays what was typed over the settings, with what the form last saved in between,
          // instead of sending the typed values as they are.
          const days = layOver({ disposalDays }, saved, values).disposalDays;
          // `version` is read from the loaded settings and not from the form's values, so days
          // typed before the switch was used still go out with the version that came after it. The
          // `!` rests on the field being required: its type allows null for an emptied field.
          await updateSettings({ version, input: { disposalDays: days! } });
          // Reached when the update has succeeded; a failure goes to the form instead, and nothing
          // is announced.
          notifySuccess(t("settings.saved"));
        }}
      >
        {({ values }) => (
          <>
            <NumberField
              id="lost-property-days"
              name="disposalDays"
              label={t("settings.days")}
              min={1}
              max={365}
              required={t("errors.codes.invalid_disposal_days")}
              disabled={!canManage}
              className="tw:max-w-56"
            />
            {canManage && (
              <SubmitButton size="sm" variant="tertiary" disabled={values.disposalDays === disposalDays}>
                {t("actions.save")}
              </SubmitButton>
            )}
            <p className="tw:text-sm tw:text-ink-soft">{t("settings.daysHelp")}</p>
          </>
        )}
      </Form>
      <SwitchField
        id="lost-property-public"
        label={t("settings.publicPage")}
        description={t("settings.publicPageHelp")}
        checked={publicReportsEnabled}
        disabled={!canManage || updateSettings.isPending}
        onChange={({ target }) => updateSettings.start({ version, input: { publicReportsEnabled: target.checked } })}
      />
      {address && publicReportsEnabled && (
        <div className="tw:flex tw:flex-wrap tw:items-start tw:gap-4">
          <QrCode value={address} size={120} ariaLabel={t("settings.qrCode")} />
          <div className="tw:flex tw:min-w-0 tw:flex-1 tw:flex-col tw:items-start tw:gap-2">
            <span className="tw:break-all">{address}</span>
            <Button size="sm" variant="tertiary" onClick={() => void copyAndTell(address, t("settings.copied"))}>
              {t("settings.copyLink")}
            </Button>
          </div>
        </div>
      )}
    </div>
  );
}
