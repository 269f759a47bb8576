/*
 * Turns the entries from `usePublishChecklist` into a list with one row each: an icon and a
 * sentence for its state and, while it is open, a button that leads to where it can be settled.
 * The hook supplies the loading and error flags and the retry, so nothing is fetched or stored
 * here. Leaving for another place is left to the `goTo` that is passed in.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import type { PanelProps } from "../editor/panels";
import { usePublishChecklist } from "./usePublishChecklist";

/** Nothing in it keeps anybody from publishing. */
export function PublishChecklist({ brandId, site, goTo }: Pick<PanelProps, "brandId" | "site" | "goTo">) {
  const { t } = useTranslation("websiteBuilder");
  const { items, isLoading, isError, retry } = usePublishChecklist(brandId, site, true, !!site.eventId);

  function content() {
    // `items` is read even while loading, to give the placeholder as many rows as the hook lists
    // at that time. Loading is tested before the error, so the callout appears only once loading
    // is over.
    if (isLoading) return <LoadingPanel rows={items.length} label={t("publish.checklistLoading")} />;
    if (isError)
      return (
        <Callout iconName="warning">
          {t("publish.checklistError")}
          <Button variant="tertiary" size="sm" onClick={retry}>
            {t("editor.tryAgain")}
          </Button>
        </Callout>
      );
    return (
      <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
        {items.map(({ key, isDone, count, section, place }) => (
          <li key={key} className="tw:flex tw:min-h-11 tw:flex-wrap tw:items-center tw:gap-x-2.5 tw:gap-y-1 tw:py-1.5">
            <Icon
              name={isDone ? "tick-circle" : "warning"}
              size={18}
              className={cn("tw:shrink-0", isDone ? "tw:text-positive" : "tw:text-caution")}
            />
            <span className="tw:min-w-0 tw:flex-1 tw:basis-48">
              {t(`publish.checklist.${key}.${isDone ? "ok" : "todo"}`, { count })}
            </span>
            {!isDone && (
              <Button variant="tertiary" size="sm" onClick={() => goTo(section, place)}>
                {t(`publish.checklist.${key}.fix`)}
              </Button>
            )}
          </li>
        ))}
      </ul>
    );
  }
  return (
    <section data-walkthrough="site-publish-checklist" aria-label={t("publish.checklistLabel")}>
      <h3 className="tw:mb-1 tw:text-sm tw:font-semibold">{t("publish.checklistLabel")}</h3>
      {content()}
    </section>
  );
}
