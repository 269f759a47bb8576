/*
 * Draws the bar at the foot of the wizard: progress, the current work or step name, and the
 * buttons to go back, save a draft and go on. It decides nothing about validity; the handlers from
 * WizardSteps do that. Whether the step is the last one turns the main button from "next" into
 * "create".
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { STEPS, type Step } from "./steps";

export interface Work {
  /**
   * Picks the button that shows the spinner; the buttons are disabled for either kind.
   */
  kind: "create" | "draft";
  /** What is being done at the moment. */
  label: string;
}

interface Props {
  step: Step;
  /**
   * Undefined when nothing is running, which is also what unlocks the buttons.
   */
  work?: Work;
  onPrevious: () => void;
  onNext: () => void;
  onSaveDraft: () => void;
  onCreate: () => void;
}

export function WizardToolbar({ step, work, onPrevious, onNext, onSaveDraft, onCreate }: Props) {
  const { t } = useTranslation("events");
  // Counted from 0, so the bar adds 1: of three steps, the first fills a third and the last the
  // whole width. At 0 "previous" is disabled, though the arrow in the page's header still leads
  // out of the steps.
  const position = STEPS.indexOf(step);
  // Switches the main button's handler, label and data-confirms mark together, so they can't
  // disagree.
  const isLast = position === STEPS.length - 1;
  // A click made with the keyboard has a `detail` of 0 and a first mouse click 1, so both pass the
  // check on the main button. On small screens the draft button is hidden here, and the header in
  // WizardSteps offers it instead.
  return (
    <div
      data-walkthrough="wizard-toolbar"
      data-save-bar
      className="tw:sticky tw:bottom-0 tw:mt-auto tw:-mb-10 tw:z-(--z-sticky) tw:overflow-hidden tw:bg-surface tw:shadow-floating tw:max-md:-mx-4 tw:md:rounded-t-card"
    >
      <div className="tw:h-1 tw:bg-sunken">
        <div
          style={{ width: `${((position + 1) / STEPS.length) * 100}%` }}
          className="tw:h-full tw:bg-accent tw:transition-[width] tw:duration-300"
        />
      </div>
      <div className="tw:flex tw:items-center tw:gap-2 tw:px-4 tw:py-3">
        <Button variant="tertiary" disabled={position === 0 || !!work} onClick={onPrevious}>
          {t("common:previous")}
        </Button>
        <output className="tw:flex tw:min-w-0 tw:grow tw:items-center tw:justify-center tw:text-sm tw:text-ink-soft">
          {work ? (
            <span className="tw:truncate">{work.label}</span>
          ) : (
            <span className="tw:flex tw:items-center tw:gap-0.5 tw:md:hidden">
              {t(`wizard.steps.${step}`)}
              <Icon name="chevron-right" size={14} />
            </span>
          )}
        </output>
        <Button
          data-confirms
          variant="tertiary"
          className="tw:max-md:hidden"
          disabled={!!work}
          isLoading={work?.kind === "draft"}
          onClick={onSaveDraft}
        >
          {t("wizard.saveAsDraft")}
        </Button>
        <Button
          data-confirms={isLast || undefined}
          disabled={!!work}
          isLoading={work?.kind === "create"}
          // The second half of a double click must neither pass over a step nor create the event.
          onClick={({ detail }) => detail < 2 && (isLast ? onCreate : onNext)()}
        >
          {t(isLast ? "wizard.createEvent" : "wizard.nextStep")}
        </Button>
      </div>
    </div>
  );
}
