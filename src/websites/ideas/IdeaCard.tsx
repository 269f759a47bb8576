/*
 * Shows one idea with a preview of each field it would change, and lets the user reword the
 * editable ones before applying it. The card keeps no state: typed text goes up through onDraft
 * and comes back as the draft, which is also what is handed over on applying. Ideas that cannot be
 * applied from here offer a way to the place in question instead.
 */
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { FormControl } from "@/kit/form/FormControl";
import { Textarea } from "@/kit/inputs/Textarea";
import { NamedItem } from "@/kit/layout/NamedItem";
import { toPicture } from "../page/links";
import type { SiteSuggestion } from "../sites/site-records";
import { editableKeys, textAt, type IdeaDraft } from "./idea-drafts";
import { useIdeaTexts } from "./idea-texts";

/** An idea with the texts that the user may have rewritten. */
export interface ApplyRequest {
  idea: SiteSuggestion;
  /**
   * The whole draft, including texts that the user has left as they were.
   */
  texts: IdeaDraft;
}

interface IdeaCardProps {
  idea: SiteSuggestion;
  draft: IdeaDraft;
  /**
   * Gets the complete draft, with the one changed text merged into it, so the receiver can replace
   * what it holds.
   */
  onDraft: (draft: IdeaDraft) => void;
  onApply: (request: ApplyRequest) => void;
  onDismiss: () => void;
  onShow: () => void;
  /**
   * Locks all buttons of the card, also while another idea is being decided.
   */
  isBusy: boolean;
  /**
   * True only for the card whose own idea is being applied, which then shows the progress.
   */
  isApplying: boolean;
}

/**
 * Names of previewed fields that get four rows for typing; others get two.
 */
const LONG_TEXTS = ["text", "meta_description", "answer", "bio"];

export function IdeaCard(props: IdeaCardProps) {
  const { idea, draft, onDraft, onApply, onDismiss, onShow, isBusy, isApplying } = props;
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "ideas" });
  const { title, body } = useIdeaTexts()(idea);
  const editable = editableKeys(idea);
  // One editable text that is missing or holds only spaces is enough to block applying: a title of
  // "Gala" with a text of " " counts as blank. An idea without editable texts is never blank, as
  // there is nothing to test.
  const isBlank = idea.canApply && editable.some((key) => !draft[key]?.trim());
  return (
    <NamedItem
      as="article"
      aria-label={title}
      className="tw:flex tw:flex-col tw:items-stretch tw:gap-3 tw:rounded-card tw:border tw:border-line tw:p-3.5"
    >
      <div className="tw:flex tw:flex-col tw:items-start tw:gap-1.5">
        <Badge
          size="small"
          variant={idea.priority === "high" ? "pending" : "orin"}
          text={t(idea.priority === "high" ? "priority.high" : "badge")}
        />
        <h4 className="tw:text-base tw:font-semibold tw:wrap-anywhere">{title}</h4>
        <p className="tw:text-sm tw:text-ink-soft tw:wrap-anywhere">{body}</p>
      </div>
      {Object.keys(idea.previewAfter).map((key) => (
        <PreviewedChange
          key={key}
          idea={idea}
          name={key}
          typed={editable.includes(key) ? (draft[key] ?? "") : undefined}
          onType={(text) => onDraft({ ...draft, [key]: text })}
        />
      ))}
      {isBlank && (
        <p role="alert" className="tw:text-sm tw:text-danger">
          {t("blankEdit")}
        </p>
      )}
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {idea.canApply ? (
          <Button
            size="sm"
            variant="tertiary"
            data-confirms
            isLoading={isApplying}
            disabled={isBusy || isBlank}
            onClick={() => onApply({ idea, texts: draft })}
          >
            {t("apply")}
          </Button>
        ) : (
          <Button size="sm" variant="tertiary" disabled={isBusy} onClick={onShow}>
            {t("showMe")}
          </Button>
        )}
        <Button size="sm" variant="ghost" data-confirms disabled={isBusy} onClick={onDismiss}>
          {t("dismiss")}
        </Button>
      </div>
      <p className="tw:text-xs tw:text-ink-soft">{t(idea.canApply ? "applyHint" : "manualHint")}</p>
    </NamedItem>
  );
}

interface PreviewedChangeProps {
  idea: SiteSuggestion;
  name: string;
  /** What the user has typed, where it can be changed. */
  typed: string | undefined;
  /**
   * Called only where typed is given, since without it no text box is rendered.
   */
  onType: (text: string) => void;
}

/** What a text or a picture is now, and what the idea makes of it. */
function PreviewedChange({ idea, name, typed, onType }: PreviewedChangeProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "ideas" });
  const id = useId();
  // The keys are tried in order, so a field without a label of its own gets the general one.
  const label = t([`previewFields.${name}`, "previewFields.other"]);
  const after = textAt(idea.previewAfter, name);
  // Asks whether the key is there, not whether it has a value: an empty former text still gets
  // both headings and a note that it was empty, while a missing key shows the new text alone.
  const hasBefore = name in idea.previewBefore;
  // Only an image_url that toPicture accepts becomes a picture; anything else is shown as text,
  // line breaks included.
  const show = (text: string) =>
    name === "image_url" && toPicture(text) ? (
      <img src={toPicture(text)} alt="" className="tw:max-h-40 tw:max-w-full tw:self-start tw:rounded-control" />
    ) : (
      <p className="tw:text-sm tw:whitespace-pre-line tw:wrap-anywhere">{text}</p>
    );
  const heading = (text: string) => <span className="tw:text-xs tw:text-ink-soft">{text}</span>;
  return (
    <FormControl label={typed === undefined ? <>{label}</> : label} htmlFor={id}>
      {hasBefore && (
        <>
          {heading(t("before"))}
          {show(textAt(idea.previewBefore, name) || t("beforeEmpty"))}
          {heading(t("after"))}
        </>
      )}
      {typed === undefined ? (
        show(after)
      ) : (
        <Textarea
          id={id}
          rows={LONG_TEXTS.includes(name) ? 4 : 2}
          value={typed}
          onChange={({ target }) => onType(target.value)}
        />
      )}
    </FormControl>
  );
}
