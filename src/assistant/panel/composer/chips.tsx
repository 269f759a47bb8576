/*
 * Draws the small pieces around the composer's text box: the prompts offered for the page in view,
 * the attached files, and a label for what the assistant takes as its context. Prompts follow the
 * router's location and the label follows the frame's navigation, while files come in as props. No
 * piece keeps state of its own; clicks are handed to the parent through callbacks.
 */
import { Image } from "lucide-react";
import { useTranslation } from "react-i18next";
import { useLocation } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { contextLabel } from "../../conversation/page-context";
import type { AgentAttachment } from "../../protocol/run-records";
import { quickPromptsForPath, type QuickPrompt } from "./quick-prompts";

interface QuickPromptsProps {
  /**
   * False hides the prompts marked `writes`; the others stay.
   */
  mayWrite: boolean;
  /**
   * Gets the translated prompt and the chip itself, whose `flyer` mark tells the composer whether
   * to send the draft's files along.
   */
  onPick: (prompt: string, chip: QuickPrompt) => void;
}

export function QuickPrompts({ mayWrite, onPick }: QuickPromptsProps) {
  const { t } = useTranslation("agent");
  // The query is needed beside the path, because one of the page patterns looks for `step=`.
  const { pathname, search } = useLocation();
  return (
    <div className="tw:flex tw:flex-wrap tw:gap-1.5">
      {quickPromptsForPath(pathname + search)
        .filter(({ writes }) => mayWrite || !writes)
        .map((chip) => (
          <Button
            key={chip.key}
            variant="tertiary"
            size="xs"
            className="tw:rounded-full"
            startIcon={<Icon name={chip.icon} size={12} />}
            onClick={() => onPick(t(`quickPrompts.${chip.key}.prompt`), chip)}
          >
            {t(`quickPrompts.${chip.key}.label`)}
          </Button>
        ))}
    </div>
  );
}

interface AttachmentChipProps {
  attachment: AgentAttachment;
  disabled: boolean;
  onRemove: () => void;
}

export function AttachmentChip({ attachment: { filename, size_bytes }, disabled, onRemove }: AttachmentChipProps) {
  const { t } = useTranslation("agent");
  // Formatted once here, as both the tooltip and the visible text show it. The tooltip gives the
  // full name when the chip cuts it off.
  const size = useFormat().bytes(size_bytes);
  return (
    <li
      title={`${filename} — ${size}`}
      className="tw:flex tw:h-8 tw:max-w-70 tw:items-center tw:gap-1.5 tw:rounded-control tw:bg-sunken tw:pr-1 tw:pl-2.5 tw:text-xs"
    >
      <Image size={11} aria-hidden className="tw:shrink-0" />
      <span className="tw:truncate tw:font-medium">{filename}</span>
      <span className="tw:shrink-0 tw:text-ink-soft">{size}</span>
      <button
        type="button"
        aria-label={t("composer.removeAttachmentAriaLabel", { filename })}
        disabled={disabled}
        onClick={onRemove}
        className="tw:grid tw:size-6 tw:shrink-0 tw:place-items-center tw:rounded-tag tw:hover:bg-line"
      >
        <Icon name="cross" size={11} />
      </button>
    </li>
  );
}

/**
 * Has to cover each section kind, with `dashboard` for pages that have no section.
 */
const CONTEXT_ICONS = { event: "events", brand: "brands", tour: "tours", dashboard: "home" } as const;

/** What the assistant takes "this" to mean. */
export function ContextChip() {
  const { section } = useFrameNavigation();
  // Without a section the kind is `dashboard`, and the id for the label becomes `Number(undefined)
  // || null`, which is null and not NaN.
  const kind = section?.kind ?? "dashboard";
  return (
    <span className="tw:mr-auto tw:flex tw:min-w-0 tw:items-center tw:gap-1 tw:px-1 tw:text-2xs tw:text-ink-soft tw:select-none">
      <Icon name={CONTEXT_ICONS[kind]} size={12} className="tw:opacity-70" />
      <span className="tw:truncate">{contextLabel(kind, Number(section?.id) || null, section)}</span>
    </span>
  );
}
