/*
 * Draws a switch for each offered setting and reports the complete new settings on a change. It
 * holds no state: the parent keeps the settings and passes them back in.
 */
import { useTranslation } from "react-i18next";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { IMPORTANT_SETTINGS, processImportantSetting } from "./ticket-options";
import type { ImportantSetting, ImportantSettings } from "./ticket-options";

/**
 * The text is also the stem of further keys: "Text" is appended for the description and "Tooltip"
 * for the reason why a switch is off limits. The Record type demands an entry for each
 * ImportantSetting.
 */
export const SWITCHES: Record<ImportantSetting, { text: string; isRecommended?: boolean }> = {
  flagCollectNames: { text: "wizard.antiScalping.namesRequired" },
  flagNameChecks: { text: "wizard.antiScalping.nameChecks" },
  flagIDRequired: { text: "wizard.antiScalping.idRequired", isRecommended: true },
  flagResaleEnabled: { text: "wizard.antiScalping.ticketResale", isRecommended: true },
  flagEnableAddOnResale: { text: "wizard.antiScalping.addonResale", isRecommended: true },
};

/**
 * Leaving out offered shows the full set.
 */
interface Props {
  offered?: readonly ImportantSetting[];
  settings: ImportantSettings;
  onChange: (settings: ImportantSettings) => void;
}

export function AntiScalpingSwitches({ offered = IMPORTANT_SETTINGS, settings, onChange }: Props) {
  const { t } = useTranslation("events");
  return (
    <div className="tw:-my-3 tw:divide-y tw:divide-line">
      {offered.map((name) => {
        const { text, isRecommended } = SWITCHES[name];
        // Names can't be checked unless they are collected, so this switch is disabled and
        // explains itself until flagCollectNames is on.
        const needsNames = name === "flagNameChecks" && !settings.flagCollectNames;
        // A change passes through processImportantSetting instead of being set directly, which
        // leaves room for one switch to affect others.
        return (
          <OverlayTrigger key={name} tooltip={needsNames ? t(`${text}Tooltip`) : undefined} placement="top">
            <div className="tw:py-3">
              <SwitchField
                label={t(text)}
                description={t(`${text}Text`)}
                note={isRecommended && t("paymentPlan.mostRecommended")}
                checked={settings[name]}
                disabled={needsNames}
                onChange={(_, isOn) => onChange(processImportantSetting(settings, name, isOn))}
              />
            </div>
          </OverlayTrigger>
        );
      })}
    </div>
  );
}
