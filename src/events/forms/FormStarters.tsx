/*
 * Offers ready-made forms as tiles and hands the chosen one to the parent, which decides what to
 * do with it. The starters are loaded for one event and put into the current language before they
 * are drawn.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { SelectableTile } from "@/kit/inputs/SelectableTile";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { startersQuery, type FormStarter } from "./customer-form";
import { localizeFormStarter } from "./starters";

/**
 * `onChoose` receives the localized starter, not the loaded one, so a draft made from it has the
 * very texts that the tile showed.
 */
export function FormStarters({ eventId, onChoose }: { eventId: string; onChoose: (starter: FormStarter) => void }) {
  // `i18n` is needed beside `t` because the starters' own texts are translated by
  // `localizeFormStarter` and not by keys in this component.
  const { t, i18n } = useTranslation("eventForms");
  const starters = useQuery(startersQuery(eventId));
  return (
    <Card title={t("start.starter")} subtitle={t("start.hint")} data-walkthrough="event-forms-start">
      <LoadState of={starters}>
        {(all) => (
          <div className="tw:grid tw:gap-3 tw:sm:grid-cols-2 tw:xl:grid-cols-3">
            {all
              .map((starter) => localizeFormStarter(starter, i18n))
              .map((starter) => (
                <SelectableTile
                  key={starter.key}
                  aria-pressed={undefined}
                  className="tw:flex tw:flex-col tw:items-start tw:justify-start tw:gap-0.5 tw:text-left"
                  onClick={() => onChoose(starter)}
                >
                  <span className="tw:font-semibold">{starter.title}</span>
                  <span className="tw:text-sm tw:font-normal tw:text-ink-soft">{starter.subtitle}</span>
                </SelectableTile>
              ))}
          </div>
        )}
      </LoadState>
    </Card>
  );
}
