import { ListFilter } from "lucide-react";
import { Children, useId, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { Badge } from "../badges/Badge";
import { cn } from "../cn";
import { SearchInput, type SearchInputProps } from "../inputs/SearchInput";

export interface FilterBarProps {
  search?: Pick<SearchInputProps, "value" | "onChange" | "placeholder">;
  /** Selects and date pickers, each with a placeholder and a name; the bar gives them their width. */
  children?: ReactNode;
  /** How many of the filters are set. */
  activeCount?: number;
  onClear?: () => void;
  /** Stands at the end of the line and folds with the filters: a count, a switch of views. */
  end?: ReactNode;
  walkthroughId?: string;
}

/** The line above a list. A phone shows the search, and the rest behind one button. */
export function FilterBar({ search, children, activeCount = 0, onClear, end, walkthroughId }: FilterBarProps) {
  const { t } = useTranslation();
  const id = useId();
  const [isOpen, setIsOpen] = useState(false);
  // A filter that has the line to itself needs no button to hide behind.
  const folds = Children.toArray([children, end]).length > (search ? 0 : 1);
  return (
    <div data-walkthrough={walkthroughId} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
      {search && <SearchInput {...search} className="tw:w-64 tw:max-md:w-0 tw:max-md:grow" />}
      {folds && (
        <Button
          variant="tertiary"
          aria-expanded={isOpen}
          aria-controls={id}
          onClick={() => setIsOpen(!isOpen)}
          startIcon={<ListFilter aria-hidden size={16} />}
          endIcon={activeCount > 0 ? <Badge variant="orin" size="small" text={activeCount} /> : undefined}
          className="tw:aria-expanded:bg-sunken tw:md:hidden"
        >
          {t("filter")}
        </Button>
      )}
      <div
        id={id}
        className={cn("tw:w-full tw:flex-col tw:gap-2 tw:md:contents", isOpen || !folds ? "tw:flex" : "tw:hidden")}
      >
        {/* A filter that is not set says "All …": a choice like the others, not a faint hint. */}
        <div className="tw:contents tw:[--unset-choice:var(--tw-color-ink)] tw:[&_::placeholder]:text-ink tw:md:*:w-auto tw:md:*:max-w-72 tw:md:*:min-w-48">
          {children}
        </div>
        {activeCount > 0 && onClear && (
          <Button variant="ghost" onClick={onClear}>
            {t("clearFilters")}
          </Button>
        )}
        {end && <div className="tw:flex tw:grow tw:flex-wrap tw:items-center tw:justify-end tw:gap-3">{end}</div>}
      </div>
    </div>
  );
}
