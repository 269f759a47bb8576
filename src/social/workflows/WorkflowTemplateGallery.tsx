/*
 * Offers the reply templates for one event and hands the chosen one to the caller, which opens it
 * for editing. The chosen event lives in the address as event_id and not in component state, so a
 * link or a reload brings back the same choice. Picking an event rewrites the address, which
 * changes eventId and with it the query. Each template becomes a TemplateCard that is one large
 * button with its description laid over it.
 */
import { useQuery } from "@tanstack/react-query";
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { Badge } from "@/kit/badges/Badge";
import { FormControl } from "@/kit/form/FormControl";
import { SelectableTile } from "@/kit/inputs/SelectableTile";
import { Card } from "@/kit/layout/Card";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { describeAction, describeTrigger } from "./flow-describe";
import { templatesQuery, type WorkflowTemplate } from "./workflow";

interface WorkflowTemplateGalleryProps {
  brandId: string;
  /**
   * When false, the cards stay visible but disabled, and a note below says who may use them.
   */
  canCreate: boolean;
  onUseTemplate: (template: WorkflowTemplate) => void;
  "data-walkthrough"?: string;
}

/** Ready-made auto-replies for one event, which the address may name. */
export function WorkflowTemplateGallery({ brandId, canCreate, onUseTemplate, ...rest }: WorkflowTemplateGalleryProps) {
  const { t, i18n } = useTranslation("socialWorkflows", { keyPrefix: "gallery" });
  const id = useId();
  const [address, setAddress] = useSearchParams();
  const eventId = address.get("event_id") ?? "";
  // With no event in the address the query stays off, and the card asks for an event instead of
  // showing a loading state.
  const found = useQuery({ ...templatesQuery(brandId, eventId, i18n.language), enabled: !!eventId });
  // Recommended templates come first: for a plain a and a recommended b the result is 1 - 0 = 1,
  // which puts b ahead. The sort is stable, so the others keep the order they came in. toSorted
  // makes a copy, which leaves the query's cached array unchanged.
  const templates = found.data?.templates.toSorted((a, b) => Number(b.recommended) - Number(a.recommended));

  // Works on a copy of the current parameters so that others in the address survive. Replacing the
  // history entry keeps the back button from stepping through each event tried, and the scroll
  // position stays where the picker is.
  function choose(next: string): void {
    const changed = new URLSearchParams(address);
    changed.set("event_id", next);
    setAddress(changed, { replace: true, preventScrollReset: true });
  }

  const note = (words: string) => <p className="tw:text-ink-soft">{words}</p>;
  // At most one of the four states below shows: no event, failed, loading or the grid. Both
  // failure and loading require that there are no templates yet, so a failed refetch leaves loaded
  // cards in place.
  return (
    <Card title={t("title")} subtitle={t("intro")} contentClassName="tw:flex tw:flex-col tw:gap-4" {...rest}>
      <FormControl label={t("eventLabel")} htmlFor={id} className="tw:sm:max-w-96">
        <EventPicker id={id} brandId={brandId} value={eventId} onChange={choose} />
      </FormControl>
      {!eventId && note(t("chooseEvent"))}
      {eventId && !templates && found.isError && (
        <RetryPanel title={t("loadFailed")} isRetrying={found.isFetching} onRetry={found.refetch} />
      )}
      {eventId && !templates && !found.isError && (
        <>
          {note(t("loading"))}
          <LoadingPanel rows={2} />
        </>
      )}
      {eventId && templates && (
        <div className="tw:grid tw:gap-3 tw:md:grid-cols-2 tw:xl:grid-cols-3">
          {templates.map((template) => (
            <TemplateCard
              key={template.key}
              template={template}
              disabled={!canCreate || !template.available}
              onUse={() => onUseTemplate(template)}
            />
          ))}
        </div>
      )}
      {!canCreate && note(t("ownersOnly"))}
    </Card>
  );
}

/**
 * The reasons with a text of their own under gallery.unavailable. TemplateCard shows the "other"
 * text for anything else, so a new reason needs both an entry here and a text.
 */
const REASONS = ["no_account", "needs_follower_check", "needs_stories"];

interface TemplateCardProps {
  template: WorkflowTemplate;
  disabled: boolean;
  onUse: () => void;
}

function TemplateCard({ template, disabled, onUse }: TemplateCardProps) {
  const { t } = useTranslation("socialWorkflows");
  // Ties the visible text to the button, whose own label only names the template, so that
  // assistive technology reads the trigger, the action and any reason as its description.
  const about = useId();
  const { key, available, recommended, unavailableReason, triggerType, triggerConfig, actionType } = template;
  // A template whose key has no translation shows the name it came with.
  const name = t(`gallery.templates.${key}`, { defaultValue: template.name });
  const reason = REASONS.find((each) => each === unavailableReason) ?? "other";
  // The button fills the card and the text lies on top of it. The text ignores the pointer, so a
  // click on the words still reaches the button; without that, only the space around them would
  // respond.
  return (
    <div className="tw:relative">
      {/* The button has a name of its own, so what the card says stands over it. */}
      <SelectableTile
        aria-pressed={undefined}
        aria-label={t("gallery.useTemplate", { name })}
        aria-describedby={about}
        disabled={disabled}
        onClick={onUse}
        className="tw:absolute tw:inset-0"
      />
      <div id={about} className="tw:pointer-events-none tw:relative tw:flex tw:flex-col tw:gap-1 tw:p-4">
        <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:font-medium">
          {name}
          {recommended && available && <Badge size="small" variant="success" text={t("gallery.recommended")} />}
        </span>
        <span className="tw:text-sm tw:text-ink-soft">
          {describeTrigger(t, triggerType, triggerConfig.words)} → {describeAction(t, actionType)}
        </span>
        {!available && <span className="tw:text-sm">{t(`gallery.unavailable.${reason}`)}</span>}
      </div>
    </div>
  );
}
