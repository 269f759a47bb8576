/*
 * Lets the user pick one template from a grid of thumbnails. Each card is a label around a native
 * radio input that is hidden from sight only, so keyboards and screen readers still reach it, and
 * the card shows its checked and focused states through `has-` classes. The choice itself lives
 * with the caller: `onChange` reports a key, which must come back as `value`.
 */
import { useId } from "react";
import type { SiteTheme } from "./site-queries";
import type { SiteTemplate } from "./site-starts";
import { TemplateThumbnail } from "./TemplateThumbnail";

interface TemplateChoiceProps {
  id?: string;
  label: string;
  templates: SiteTemplate[];
  theme?: SiteTheme;
  /** The chosen template's key. */
  value: string | undefined;
  onChange: (key: string) => void;
}

export function TemplateChoice({ id, label, templates, theme, value, onChange }: TemplateChoiceProps) {
  // Keeps the radios of two choices on one page apart, since browsers group them by name.
  const group = useId();
  return (
    <div
      id={id}
      role="radiogroup"
      aria-label={label}
      className="tw:grid tw:grid-cols-[repeat(auto-fill,minmax(140px,1fr))] tw:gap-3"
    >
      {templates.map((template) => (
        <label
          key={template.key}
          className="tw:flex tw:cursor-pointer tw:flex-col tw:justify-between tw:gap-2 tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-2 tw:outline-offset-2 tw:outline-accent tw:hover:border-line-strong tw:has-checked:border-accent tw:has-checked:ring-1 tw:has-checked:ring-accent tw:has-focus-visible:outline-2"
        >
          <TemplateThumbnail template={template} theme={theme} />
          <span className="tw:px-1 tw:font-medium">{template.name}</span>
          <input
            type="radio"
            name={group}
            checked={template.key === value}
            onChange={() => onChange(template.key)}
            className="tw:sr-only"
          />
        </label>
      ))}
    </div>
  );
}
