/*
 * Draws the switch between the schedule's timeline and its table, with the chosen mode held by the
 * parent.
 */
import { ChartNoAxesGantt, Table2 } from "lucide-react";
import { useTranslation } from "react-i18next";
import { useWindowWidth } from "@/kit/browser/useWindowWidth";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { scheduleWalkthrough } from "@/kit/walkthrough/definitions/artists";

/**
 * Each value is also a key of ICONS and of the translations, so a new mode needs an entry in both.
 * The const assertion keeps the values literal, and ScheduleMode is derived from them.
 */
export const SCHEDULE_MODES = [{ value: "timeline" }, { value: "table" }] as const;
type ScheduleMode = (typeof SCHEDULE_MODES)[number]["value"];

const ICONS = { timeline: ChartNoAxesGantt, table: Table2 };

interface ScheduleModeSwitchProps {
  value: ScheduleMode;
  onChange: (mode: ScheduleMode) => void;
}

export function ScheduleModeSwitch({ value, onChange }: ScheduleModeSwitchProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule.mode" });
  // True up to 767 px. The options keep their labels even when only icons are asked for.
  const isPhone = useWindowWidth((width) => width < 768);
  return (
    <SegmentedSwitch
      isAutoWidth
      iconsOnly={isPhone}
      walkthroughId={scheduleWalkthrough.anchors.mode}
      ariaLabel={t("ariaLabel")}
      value={value}
      onChange={onChange}
      options={SCHEDULE_MODES.map((mode) => {
        const Icon = ICONS[mode.value];
        return { ...mode, label: t(mode.value), icon: <Icon aria-hidden size={16} /> };
      })}
    />
  );
}
