/*
 * Offers the two ways to start an event's website, built by AI or blank, together with the
 * template for it. The templates are fetched for this event, and the first one is preselected.
 * Both buttons go through `start`, which sends the kind of start and the template's key. A failure
 * is shown above the buttons and cleared by the next try.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { isAbortError } from "@/kernel/api/failures";
import { claimFailure } from "@/kernel/form/untold-failures";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { eventSiteWalkthrough } from "@/kit/walkthrough/definitions/events";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useCreateEventSite, type EventSiteStartRequest } from "./event-site";
import { templatesQuery } from "./site-starts";
import { TemplateChoice } from "./TemplateChoice";

/** An event's website is built by Orin from the event's details, or by hand; both on a template. */
export function EventSiteStart({ event, brandId }: { event: Event; brandId: string }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "eventSite.start" });
  const templates = useQuery(templatesQuery(brandId, event.id));
  // Stays undefined until the user picks a template, so the default can follow the list once it
  // has loaded.
  const [chosen, setChosen] = useState<string>();
  // Collapsed, the choice shows just the selected template, so a pick stays visible after the
  // others are hidden.
  const [isExpanded, setIsExpanded] = useState(false);
  const [failure, setFailure] = useState<string>();
  // One mutation serves both buttons. `isPending` locks the two of them, while `pendingInput`
  // shows which was pressed, so the spinner appears on that one alone.
  const create = useCreateEventSite(event.id, brandId);
  useWalkthrough(eventSiteWalkthrough);

  const all = templates.data ?? [];
  // Falls back to the first template if none is chosen or the chosen key is no longer in the list.
  // With an empty list it is undefined.
  const template = all.find(({ key }) => key === chosen) ?? all[0];

  // Catches its own failures, so the buttons can call it with `void`. Success needs no step here.
  async function start(kind: EventSiteStartRequest["start"]) {
    setFailure(undefined);
    try {
      // Without a template the key is left out altogether rather than sent empty. This matches the
      // text about the default template that is shown then.
      await create({ start: kind, ...(template && { template_key: template.key }) });
    } catch (reason) {
      // An aborted request is no failure to the user and leaves no message.
      if (!isAbortError(reason)) setFailure(claimFailure(reason));
    }
  }
  // Waiting for the templates keeps a quick click from starting without the one about to be
  // preselected. If loading them fails, the buttons are released and the website starts without a
  // template key.
  const isOff = create.isPending || templates.isLoading;
  return (
    <Card title={t("title")} subtitle={t("intro")} data-walkthrough="event-site-start">
      <div className="tw:flex tw:flex-col tw:gap-5">
        <div data-walkthrough="event-site-templates" className="tw:flex tw:flex-col tw:gap-3">
          {templates.isLoading && <LoadingPanel rows={1} label={t("templatesLoading")} />}
          {template && (
            <TemplateChoice
              label={t("title")}
              templates={isExpanded ? all : [template]}
              value={template.key}
              onChange={setChosen}
            />
          )}
          {!templates.isLoading && !template && <p>{t("defaultTemplate")}</p>}
          {all.length > 1 && (
            <Button
              fitContent
              variant="tertiary"
              size="sm"
              aria-expanded={isExpanded}
              onClick={() => setIsExpanded((isOpen) => !isOpen)}
            >
              {t(isExpanded ? "hideTemplates" : "otherTemplates")}
            </Button>
          )}
        </div>
        {failure && (
          <Callout role="alert" iconName="error-circle">
            {failure}
          </Callout>
        )}
        <div>
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <Button
              data-confirms
              data-walkthrough="event-site-build-ai"
              startIcon={<Icon name="intelligence" size={16} />}
              disabled={isOff}
              isLoading={create.pendingInput?.start === "ai"}
              onClick={() => void start("ai")}
            >
              {t(event.eventType?.conference ? "buildEventWithAi" : "buildWithAi")}
            </Button>
            <Button
              data-confirms
              variant="tertiary"
              data-walkthrough="event-site-blank"
              disabled={isOff}
              isLoading={create.pendingInput?.start === "blank"}
              onClick={() => void start("blank")}
            >
              {t("blank")}
            </Button>
          </div>
          <p className="tw:mt-2 tw:text-sm tw:text-ink-soft">{t("aiHint")}</p>
        </div>
      </div>
    </Card>
  );
}
