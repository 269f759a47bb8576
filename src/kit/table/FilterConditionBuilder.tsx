/*
 * Edits a list of filter conditions, one line for each, with a field, a value, "not" and the link
 * to the line before. The list belongs to the caller: every press or choice builds a new array and
 * hands it to `onChange`, and nothing shows until that array comes back as `conditions`. Adding,
 * nesting and removing work on the same list, whose order gives the links their meaning.
 */
import { CornerDownRight } from "lucide-react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";
import { Select, type SelectOption } from "../select/Select";
import { SelectableTile } from "../inputs/SelectableTile";
import { keepConditions } from "./filter-conditions";

/**
 * `value` and `itemId` are null until chosen, so a condition can be incomplete. `isAnd` is set on
 * the first condition too, but has no button there, as nothing stands before it.
 */
export interface FilterCondition {
  value: SelectOption["value"] | null;
  itemId: SelectOption["value"] | null;
  isNot: boolean;
  /** Joins the condition before it with "and"; else with "or". */
  isAnd: boolean;
  /** Stands in brackets with the condition before it. */
  isNested?: boolean;
}

/**
 * Makes a new object at each call. Removing finds a condition by identity, so one shared object
 * would make two lines disappear together.
 */
export const newFilterCondition = (): FilterCondition => ({ value: null, itemId: null, isNot: false, isAnd: true });

/** Something that a condition can test, with the values that it can have. */
interface FilterItem extends SelectOption {
  /**
   * The choices of the second select; they depend on the item chosen in the first.
   */
  values: readonly SelectOption[];
}

interface FilterConditionBuilderProps {
  items: readonly FilterItem[];
  conditions: readonly FilterCondition[];
  onChange: (conditions: FilterCondition[]) => void;
  /** Names the button that nests a condition below another; without it the list stays flat. */
  nestLabel?: string;
}

export function FilterConditionBuilder({ items, conditions, onChange, nestLabel }: FilterConditionBuilderProps) {
  const { t } = useTranslation();
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {conditions.map((condition, index) => {
        // Copies the list and replaces one entry: changing `isNot` at index 1 of two leaves the
        // first object as it was. The caller's array is not touched.
        const change = (changes: Partial<FilterCondition>) =>
          onChange(conditions.with(index, { ...condition, ...changes }));
        // Undefined if no field is chosen or its id is not among `items`. Both selects then show
        // nothing, and the one for the value is disabled.
        const item = items.find(({ value }) => value === condition.itemId);
        // Starts with the field of the line above, no value and "or", for a further value of the
        // same field. It goes in right below: nesting under A in A, B gives A, nested, B.
        const nested = { ...newFilterCondition(), itemId: condition.itemId, isAnd: false, isNested: true };
        // Choosing another field also resets the value to null, because the old one belongs to the
        // values of the former field.
        return (
          <div
            key={index}
            className={cn(
              "tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:border-line tw:max-md:border-b tw:max-md:pb-3",
              condition.isNested && "tw:border-l-2 tw:border-l-line-field tw:pl-3 tw:md:ml-18",
            )}
          >
            {index === 0 && conditions.length > 1 && <span className="tw:w-16 tw:max-md:hidden" />}
            {index > 0 && (
              <Button variant="tertiary" className="tw:min-w-16" onClick={() => change({ isAnd: !condition.isAnd })}>
                {t(condition.isAnd ? "filterAnd" : "filterOr")}
              </Button>
            )}
            <div className="tw:min-w-0 tw:grow tw:basis-44">
              <Select
                ariaLabel={t("field")}
                options={items}
                value={item ?? null}
                onChange={(next) => change({ itemId: next?.value ?? null, value: null })}
              />
            </div>
            <SelectableTile
              variant="chip"
              selected={condition.isNot}
              onClick={() => change({ isNot: !condition.isNot })}
            >
              {t("filterNot")}
            </SelectableTile>
            <div className="tw:min-w-0 tw:grow tw:basis-44 tw:max-md:basis-32">
              <Select
                ariaLabel={t("value")}
                disabled={!item}
                options={item?.values ?? []}
                value={item?.values.find(({ value }) => value === condition.value) ?? null}
                onChange={(next) => change({ value: next?.value ?? null })}
              />
            </div>
            <div className="tw:ml-auto tw:flex">
              {nestLabel && (
                <Button
                  variant="transparent"
                  size="icon"
                  aria-label={nestLabel}
                  title={nestLabel}
                  onClick={() => onChange(conditions.toSpliced(index + 1, 0, nested))}
                  startIcon={<CornerDownRight aria-hidden size={16} />}
                />
              )}
              <Button
                variant="transparent"
                size="icon"
                aria-label={t("removeItem", { item: item?.label ?? t("filter") })}
                onClick={() => onChange(keepConditions(conditions, (other) => other !== condition))}
                startIcon={<Icon name="trash" />}
              />
            </div>
          </div>
        );
      })}
      <Button
        variant="tertiary"
        size="sm"
        className="tw:self-start"
        startIcon={<Icon name="plus" />}
        onClick={() => onChange([...conditions, newFilterCondition()])}
      >
        {t("setCondition")}
      </Button>
    </div>
  );
}
