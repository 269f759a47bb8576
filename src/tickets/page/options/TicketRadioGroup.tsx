/*
 * Renders a titled question as a group of radio cards, with an explanation under each answer and
 * room for further content below. It keeps no state: the caller passes the chosen value and learns
 * of a new choice through onChange. Ids built from the group's id tie the title, radios and
 * explanations together for assistive technology.
 */
import type { ReactNode } from "react";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { TwRadio } from "@/kit/inputs/TwRadio";

interface TicketRadioOption<Value> {
  /**
   * Also the React key and the radio's form value, so it must be unique within the group.
   */
  value: Value;
  label: string;
  text: string;
  /** Why it can't be chosen. */
  disabledReason?: string;
}

interface TicketRadioGroupProps<Value> {
  /**
   * Has to be unique on the page: "rewards" yields "rewards-title", "rewards_0" and
   * "rewards_0-text", and is the shared name that makes the radios exclude each other.
   */
  id: string;
  title: string;
  info: string;
  options: readonly TicketRadioOption<Value>[];
  /**
   * Undefined leaves all the answers unchecked.
   */
  value: Value | undefined;
  onChange: (value: Value) => void;
  children?: ReactNode;
}

/** A question with its answers side by side, each with its explanation. */
export function TicketRadioGroup<Value extends string>(props: TicketRadioGroupProps<Value>) {
  const { id, title, info, options, value, onChange, children } = props;
  // The explanation is a second label for its radio, so clicking it chooses the answer, and it is
  // the radio's description as well. A disabledReason both disables the radio and becomes the
  // tooltip, which is why the trigger wraps the whole card and not just the input.
  return (
    <div className="tw:@container tw:flex tw:flex-col tw:gap-3">
      <div>
        <div id={`${id}-title`} className="tw:font-medium">
          {title}
        </div>
        <div className="tw:flex tw:gap-1.5 tw:text-sm tw:text-ink-soft">
          <Icon name="info" size={14} className="tw:mt-0.75 tw:shrink-0" />
          {info}
        </div>
      </div>
      <div
        role="radiogroup"
        aria-labelledby={`${id}-title`}
        className="tw:grid tw:auto-cols-fr tw:gap-2 tw:@xl:grid-flow-col"
      >
        {options.map((option, index) => (
          <OverlayTrigger
            key={option.value}
            tooltip={option.disabledReason}
            placement="top"
            delayShow={400}
            delayHide={10}
          >
            <div
              className={cn(
                "tw:relative tw:rounded-control tw:border tw:p-3",
                option.value === value ? "tw:border-accent-line tw:bg-accent-soft" : "tw:border-line",
              )}
            >
              <TwRadio
                id={`${id}_${index}`}
                name={id}
                value={option.value}
                label={<span className="tw:font-medium">{option.label}</span>}
                checked={option.value === value}
                disabled={!!option.disabledReason}
                aria-describedby={`${id}_${index}-text`}
                onChange={() => onChange(option.value)}
              />
              <label
                id={`${id}_${index}-text`}
                htmlFor={`${id}_${index}`}
                className="tw:mt-0.5 tw:ml-7 tw:block tw:text-sm tw:text-ink-soft"
              >
                {option.text}
              </label>
            </div>
          </OverlayTrigger>
        ))}
      </div>
      {children}
    </div>
  );
}
