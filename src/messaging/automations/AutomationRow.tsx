/*
 * Shows one saved automation with its timing, scope, channel, audience and number of sends, and
 * lets it be switched or edited. The row holds no state of its own: both actions go to the parent
 * through callbacks, and the switch follows the automation's status, so it changes once the parent
 * passes an updated automation.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Toggle } from "@/kit/inputs/Toggle";
import { labelled } from "@/kit/values/labelled";
import { audienceLabelOf } from "../audience-rules";
import type { AutomationRecipe, MessagingAutomation } from "../hub/messaging-records";
import { useEventScope } from "../hub/useEventScope";
import { describeAutomationTiming, displayNameOf } from "./automation-rules";

interface Props {
  recipe: AutomationRecipe;
  automation: MessagingAutomation;
  /**
   * Blocks the switch only; the edit button keeps working meanwhile.
   */
  busy: boolean;
  onEdit: () => void;
  onToggle: (automation: MessagingAutomation) => void;
}

export function AutomationRow({ recipe, automation, busy, onEdit, onToggle }: Props) {
  const { t } = useTranslation("messaging");
  const format = useFormat();
  const scopeOf = useEventScope();
  const { event, eventId, series, seriesId, channel, runsCount: count, replacedBy } = automation;
  const name = displayNameOf(t, recipe, automation);
  // Whatever status isn't "active" is shown as paused.
  const isOn = automation.status === "active";
  // A count of zero or none reads as not sent yet, so lastRunAt is formatted only when there has
  // been a run.
  const sent = count
    ? t("automations.sentCount", { count, formatted: format.number(count), time: format.moment(automation.lastRunAt) })
    : t("automations.notSentYet");

  function scope() {
    // The order matters: an event that came along is named, while an eventId without its event
    // means that it was deleted. The same goes for the series after it, and only an automation
    // with neither id applies to all events.
    if (event) return scopeOf(event);
    if (eventId) return t("automations.eventDeleted");
    if (series) return t("automations.seriesScope", { series: series.name });
    return t(seriesId ? "automations.seriesDeleted" : "automations.allEvents");
  }
  function replacement() {
    // Called only when replacedBy is set. Whatever is neither "event" nor "all" is taken for a
    // series, which may come without a name and then gets a text that does without one.
    if (replacedBy?.scope === "event") return t("automations.replacedByEvent");
    if (replacedBy?.scope === "all") return t("automations.replacedByAllEvents");
    const other = replacedBy?.series?.name;
    return other ? t("automations.replacedBySeries", { series: other }) : t("automations.replacedBySeriesUnnamed");
  }

  return (
    <li className="tw:flex tw:flex-wrap tw:items-center tw:gap-3 tw:py-3 tw:first:pt-0 tw:last:pb-0">
      <span className="tw:grid tw:size-9 tw:shrink-0 tw:place-items-center tw:self-start tw:rounded-control tw:bg-sunken">
        <Icon name={channel === "sms" ? "send" : "messaging"} />
      </span>
      <div className="tw:min-w-0 tw:grow tw:basis-56 tw:wrap-anywhere">
        <p className="tw:font-semibold">{name}</p>
        <p>
          {describeAutomationTiming(t, recipe.anchor, automation)} · {scope()}
        </p>
        <p className="tw:text-sm tw:text-ink-soft">
          {t(`channel.${channel}`)} · {audienceLabelOf(t, automation)} · {sent}
        </p>
        {replacedBy && <p className="tw:text-sm tw:font-medium tw:text-caution">{replacement()}</p>}
      </div>
      <div className="tw:ml-auto tw:flex tw:items-center tw:gap-3">
        <span className="tw:text-sm tw:text-ink-soft">{t(isOn ? "automations.on" : "automations.paused")}</span>
        <Toggle
          aria-label={t("automations.switchAria", { name })}
          checked={isOn}
          disabled={busy}
          onChange={() => onToggle(automation)}
        />
        <Button variant="tertiary" size="sm" aria-label={labelled(t("automations.edit"), name)} onClick={onEdit}>
          {t("automations.edit")}
        </Button>
      </div>
    </li>
  );
}
