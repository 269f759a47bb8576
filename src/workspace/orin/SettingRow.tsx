/*
 * Lays out one row of the settings list, with name, badges and description on one side, buttons on
 * the other and optional content below.
 */
import type { ReactNode } from "react";

interface SettingRowProps {
  /** A row that a search leaves out keeps what is typed in it. */
  isHidden: boolean;
  name: string;
  description: string;
  badges: ReactNode;
  /**
   * The skill and tool rows pass false here when the user may not edit, which leaves out the whole
   * group.
   */
  actions?: ReactNode;
  /** Opens below the row. */
  children?: ReactNode;
}

export function SettingRow({ isHidden, name, description, badges, actions, children }: SettingRowProps) {
  // The group of buttons is labelled with the row's name, because the buttons read the same in
  // each row.
  return (
    <li hidden={isHidden}>
      <div className="tw:flex tw:flex-col tw:gap-3 tw:py-3.5">
        <div className="tw:flex tw:flex-wrap tw:items-start tw:justify-between tw:gap-x-4 tw:gap-y-2">
          <div className="tw:min-w-0 tw:grow tw:basis-64">
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
              <span className="tw:font-medium">{name}</span>
              {badges}
            </div>
            <p className="tw:mt-0.5 tw:text-sm tw:text-ink-soft">{description}</p>
          </div>
          {actions && (
            <fieldset aria-label={name} className="tw:flex tw:min-w-0 tw:flex-wrap tw:gap-2">
              {actions}
            </fieldset>
          )}
        </div>
        {children}
      </div>
    </li>
  );
}
