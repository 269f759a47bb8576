/*
 * Draws one section of a budget as a card of editable cells, with its subsections inside it by
 * recursion and its subtotal below. Edits leave the cells through the methods of `sheet`, and the
 * changed section comes back as props. `adding` is shared by the whole tree: while it is set, the
 * saved cells are inert, and the section whose id it names shows the row for the new record. That
 * row keeps its draft to itself until it is saved, then closes through `onAdd(null, position)`,
 * which also says where the focus goes. Costs are decimal text in the data and are converted
 * through minor units to and from what people type.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import type { BudgetItem, BudgetSection } from "./budget-tree";
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { formatMinorForInput, parseAmountToMinor } from "@/kernel/format/typed-amount";
import { useFormat } from "@/kernel/format/useFormat";
import { useLocale } from "@/kernel/format/useLocale";
import { notifyError } from "@/kernel/store/notices";
import { SecondaryActions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { Icon } from "@/kit/icons/Icon";
import { Input } from "@/kit/inputs/Input";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { labelled } from "@/kit/values/labelled";
import { AmountSign, ChoiceCell, focusCell, TextCell, useRowKeys, withoutLetters } from "./cells";
import { ITEM_FIELDS, sheetTotals, type ItemField, type Position } from "./sheet";
import type { BudgetSheet } from "./useBudgetSheet";

/**
 * Takes the place of an id in the cell names of a line that has none yet, as in "item new cost".
 */
const NEW = "new";
/**
 * The headings, the saved lines and the new line share this template, which keeps their columns
 * aligned. The minimum widths add up to 792px before gaps and padding, so they fit into the 860px
 * that the table keeps before it scrolls. The last 72px are for the buttons and have no heading.
 */
const ROW =
  "tw:grid tw:grid-cols-[minmax(180px,2fr)_minmax(110px,1fr)_minmax(130px,1fr)_minmax(150px,1fr)_minmax(150px,1fr)_72px] tw:items-center tw:gap-2 tw:border-t tw:border-line tw:px-2 tw:py-1";

/** Where a section or a line is being added: in this section, or at the top. */
export type Adding = { isSection: boolean; to: string | null } | null;

interface SheetSectionProps {
  section: BudgetSection;
  sheet: BudgetSheet;
  /**
   * Handed down unchanged to each subsection, which compares `to` with its own id.
   */
  adding: Adding;
  /** `focused` is the cell in which the user goes on, once the row that was added is saved or given up. */
  onAdd: (adding: Adding, focused?: Position) => void;
  /**
   * A nested section is indented behind a line instead of getting a card within its parent's card.
   */
  isNested?: boolean;
}

/**
 * The new line's row stands outside the inert wrappers, otherwise it couldn't be typed in. A
 * section without lines still gets its table while one is being added, so that the new row has its
 * headings.
 */
export function SheetSection({ section, sheet, adding, onAdd, isNested }: SheetSectionProps) {
  const { t } = useTranslation("events", { keyPrefix: "budget" });
  // Ids may be numbers or text, whereas `adding.to` is text. Without this, 3 and "3" would not
  // match.
  const id = String(section.id);
  const isAddingItem = adding?.to === id && !adding.isSection;
  // The section's own name cell is where the focus returns when a new row is given up.
  const name: Position = { isSection: true, id, field: "sectionName" };
  // A row that is given up calls this with no argument, so the default applies; a saved row passes
  // the position of its new record. In both cases `adding` becomes null, which makes the saved
  // cells usable again.
  const close = (focused = name) => onAdd(null, focused);
  const Frame = isNested ? "div" : SurfaceCard;
  return (
    <Frame className={cn("tw:flex tw:flex-col tw:gap-3", isNested && "tw:border-l tw:border-line tw:pl-4")}>
      <div inert={!!adding} className={cn("tw:flex tw:flex-wrap tw:items-center tw:gap-2", adding && "tw:opacity-50")}>
        <TextCell
          at={name}
          label={t("placeholderSectionName")}
          value={section.sectionName}
          className="tw:w-40 tw:grow tw:font-semibold"
          onSave={(typed) => sheet.renameSection({ id, name: typed })}
        />
        <SecondaryActions
          size="sm"
          actions={[
            { label: t("tooltipAddItem"), startIcon: "plus", onClick: () => onAdd({ isSection: false, to: id }) },
            { label: t("tooltipAddSubSection"), startIcon: "plus", onClick: () => onAdd({ isSection: true, to: id }) },
            { label: t("tooltipDeleteSection"), startIcon: "trash", onClick: () => sheet.removeSection.start(id) },
          ]}
        />
      </div>
      {(section.items.length > 0 || isAddingItem) && (
        <div className="tw:overflow-x-auto">
          <div className="tw:min-w-[860px]">
            <div
              className={cn(ROW, "tw:border-t-0 tw:text-xs tw:wrap-normal tw:font-medium tw:text-ink-soft tw:*:px-2")}
            >
              {["Title", "Amount", "ExpenseRevenue", "Type", "AssignedTo"].map((column) => (
                <span key={column}>{t(`column${column}`)}</span>
              ))}
            </div>
            <div inert={!!adding} className={cn(adding && "tw:opacity-50")}>
              {section.items.map((item) => (
                <ItemRow key={item.id} item={item} sheet={sheet} />
              ))}
            </div>
            {isAddingItem && <NewItemRow sectionId={id} sheet={sheet} onClose={close} />}
          </div>
        </div>
      )}
      {section.subsections.map((each) => (
        <SheetSection key={each.id} section={each} sheet={sheet} adding={adding} onAdd={onAdd} isNested />
      ))}
      {adding?.isSection && adding.to === id && <NewSectionRow parentId={id} sheet={sheet} onClose={close} />}
      <Totals label={t("subtotal")} sections={[section]} currency={sheet.eventCurrency} />
    </Frame>
  );
}

/**
 * A list even for one section, because `sheetTotals` takes several.
 */
interface TotalsProps {
  label: string;
  sections: readonly BudgetSection[];
  currency: string;
}

/**
 * Gives one paragraph for each entry of `sheetTotals`, keyed by its currency, so amounts in
 * different currencies are not added together here. The labelled figure is revenue less expenses:
 * 500 of revenue against 1800 of expenses shows -1300.
 */
function Totals({ label, sections, currency }: TotalsProps) {
  const { t } = useTranslation("events", { keyPrefix: "budget" });
  const format = useFormat();
  return sheetTotals(sections, currency).map((total) => (
    <p key={total.currency} className="tw:flex tw:flex-wrap tw:justify-end tw:gap-x-5 tw:text-sm tw:text-ink-soft">
      <span>{labelled(t("expenses"), format.money(total.expenses, total.currency))}</span>
      <span>{labelled(t("revenue"), format.money(total.revenue, total.currency))}</span>
      <strong className="tw:text-ink">
        {labelled(label, format.money(total.revenue - total.expenses, total.currency))}
      </strong>
    </p>
  ));
}

/** A typed amount as it is sent, or null. */
function toCost(typed: string, currency: string, locale: string): string | null {
  // The locale decides how separators are read: in German "1.800,5" is one thousand eight hundred
  // and a half.
  const minor = parseAmountToMinor(typed, currency, locale);
  // Compares with null rather than testing for truth, because 0 minor units is an amount too.
  return minor === null ? null : minorToDecimal(minor, currency);
}

/** A saved cost as people type it: "1800", and "12,50" in German. */
function fromCost(cost: string, currency: string, locale: string): string {
  // Null means that the saved text can't be read as an amount; it is then shown as it stands
  // rather than hidden.
  const minor = decimalToMinor(cost, currency);
  // Whole amounts do without decimals and others show all of them. "1800" and "1800.00" are both
  // integers once converted, while "12.50" becomes 12.5 and is therefore written out as "12,50" in
  // German.
  const allDecimals = !Number.isInteger(Number(cost));
  return minor === null ? cost : formatMinorForInput(minor, currency, locale, { allDecimals });
}

/**
 * Each cell sends its own field alone to `changeItem`, so saving a name doesn't send along an
 * amount that may be out of date. Of the responsible users the first is shown, and choosing one
 * sends a list with just that one.
 */
function ItemRow({ item, sheet }: { item: BudgetItem; sheet: BudgetSheet }) {
  const locale = useLocale();
  const { t } = useTranslation("events", { keyPrefix: "budget" });
  const id = String(item.id);
  const at = (field: ItemField): Position => ({ isSection: false, id, field });
  // An empty currency falls back to the event's as well, which `??` would not do.
  const currency = item.costCurrency || sheet.eventCurrency;
  // A choice is saved as soon as it is made. The responsible user travels as a list: "21" becomes
  // ["21"], and a cleared choice, which arrives as "", becomes []. The other two fields are sent
  // as plain text.
  const choice = (field: "type" | "category" | "responsibleUsers", value: string) => (
    <ChoiceCell
      at={at(field)}
      team={sheet.team}
      value={value}
      onChoose={(chosen) =>
        void sheet.changeItem(id, { [field]: field === "responsibleUsers" ? [chosen].filter(Boolean) : chosen })
      }
    />
  );
  return (
    <div role="group" aria-label={item.name} className={ROW}>
      <TextCell
        at={at("name")}
        label={t("placeholderItemName")}
        value={item.name}
        onSave={(name) => sheet.changeItem(id, { name })}
      />
      <TextCell
        at={at("cost")}
        label={t("placeholderAmount")}
        value={fromCost(item.cost, currency, locale)}
        clean={withoutLetters}
        startIcon={<AmountSign currency={currency} />}
        onSave={(typed) => {
          // Read in the line's own currency, the same one in which the cell shows it.
          const cost = toCost(typed, currency, locale);
          // The promise is returned so that the cell can keep showing the typed text until the
          // save is done.
          if (cost !== null) return sheet.changeItem(id, { cost });
          notifyError(t("errorEnterAmount"), 5);
          // The rejection tells the cell that nothing was saved, so it leaves the typed text in
          // place to be corrected. Resolving here would make it drop that text and show the old
          // amount.
          return Promise.reject(new TypeError("no amount"));
        }}
      />
      {choice("type", item.type)}
      {choice("category", item.category)}
      {choice("responsibleUsers", item.responsibleUsers?.[0] ?? "")}
      <Button
        size="icon-compact"
        variant="ghost"
        aria-label={labelled(t("tooltipDeleteRow"), item.name)}
        onClick={() => sheet.removeItem.start(item)}
      >
        <Icon name="trash" size={16} />
      </Button>
    </div>
  );
}

/**
 * Shared by the rows for a new line and a new section.
 */
interface NewRowProps {
  sheet: BudgetSheet;
  /** Told where the new record stands, unless it was given up. */
  onClose: (saved?: Position) => void;
}

/**
 * The message for each field that a new line must have. The responsible user is left out because a
 * line may go without one.
 */
const MISSING = {
  name: "errorEnterItemName",
  cost: "errorEnterAmount",
  type: "errorSelectExpenseRevenue",
  category: "errorSelectType",
};

/**
 * Keeps a draft of the line and creates it in one request, unlike a saved line, whose cells are
 * saved one by one.
 */
function NewItemRow({ sectionId, sheet, onClose }: NewRowProps & { sectionId: string }) {
  const locale = useLocale();
  const { t } = useTranslation("events", { keyPrefix: "budget" });
  // Text throughout, with "" for what hasn't been entered or chosen yet. The amount stays as typed
  // and is converted on saving.
  const [values, setValues] = useState({ name: "", cost: "", type: "", category: "", responsibleUsers: "" });
  // `save` can be passed before it is written because function declarations are hoisted.
  const row = useRowKeys(save, () => onClose());
  const at = (field: ItemField): Position => ({ isSection: false, id: NEW, field });
  // Builds on the latest state, so that setting one field can't bring back an older value of
  // another.
  const set = (field: ItemField) => (value: string) => setValues((now) => ({ ...now, [field]: value }));

  // Called by the Enter key and by the button alike. It stops at the first field that is missing,
  // with a message and the focus on that field, and sends nothing until all of them are there.
  function save(): void {
    const { name, type, category, responsibleUsers } = values;
    // A new line carries no currency of its own, so its amount is read in the event's.
    const cost = toCost(values.cost, sheet.eventCurrency, locale);
    // Blanks alone count as missing, and so does an amount that was typed but can't be read.
    const isMissing = (field: keyof typeof MISSING) => !values[field].trim() || (field === "cost" && cost === null);
    const missing = ITEM_FIELDS.find(isMissing);
    if (missing) {
      notifyError(t(MISSING[missing]), 5);
      // The position has to give the same name as the field's `data-cell`, or no cell is found to
      // focus.
      return focusCell(row.current, at(missing));
    }
    // The assertion on `cost` rests on the check above, which has already returned for a null one.
    // With nobody chosen, the users are sent as null rather than as an empty list.
    const item = {
      name: name.trim(),
      cost: cost!,
      category,
      type: type as BudgetItem["type"],
      responsibleUsers: responsibleUsers ? [responsibleUsers] : null,
    };
    // The focus moves to the name of the saved line, under the id it was given on creation.
    const show = (id: string | number) => onClose({ isSection: false, id: String(id), field: "name" });
    // After a failure the row stays open with its values, so the user can try again. The empty
    // handler keeps the rejection from going unhandled.
    return void sheet.createItem({ sectionId, values: item }).then(show, () => {});
  }

  // The two fields that are typed. They are plain inputs rather than `TextCell`s, because nothing
  // may be saved when the focus leaves them. `data-cell` is written out by hand and must match
  // what `cellName` gives for `at(field)`.
  const input = (field: "name" | "cost", label: string, startIcon?: ReactNode) => (
    <Input
      size="sm"
      // oxlint-disable-next-line jsx-a11y/no-autofocus -- the user has just asked for this row
      autoFocus={field === "name"}
      autoComplete="off"
      aria-label={label}
      placeholder={label}
      startIcon={startIcon}
      data-cell={`item ${NEW} ${field}`}
      value={values[field]}
      onChange={({ target }) => set(field)(field === "cost" ? withoutLetters(target.value) : target.value)}
    />
  );
  // The guard against leaving is mounted only once a name or an amount has been typed; choices
  // alone don't mount it.
  return (
    <div ref={row} role="group" aria-label={t("tooltipAddItem")} className={cn(ROW, "tw:bg-accent-soft")}>
      {input("name", t("placeholderItemName"))}
      {input("cost", t("placeholderAmount"), <AmountSign currency={sheet.eventCurrency} />)}
      {(["type", "category", "responsibleUsers"] as const).map((field) => (
        <ChoiceCell key={field} at={at(field)} team={sheet.team} value={values[field]} onChoose={set(field)} />
      ))}
      <NewRowButtons isSaving={sheet.createItem.isPending} onSave={save} onCancel={() => onClose()} />
      {(values.name || values.cost) && <RouteLeavingGuard routerWillLeave={() => sheet.createItem.isPending} />}
    </div>
  );
}

/**
 * Adds a section inside `parentId`, or at the top of the sheet when that is null.
 */
export function NewSectionRow({ parentId, sheet, onClose }: NewRowProps & { parentId: string | null }) {
  const { t } = useTranslation("events", { keyPrefix: "budget" });
  const [name, setName] = useState("");
  const row = useRowKeys(save, () => onClose());

  function save(): void {
    // A name of blanks alone is refused, and the row stays open.
    if (!name.trim()) return notifyError(t("errorEnterSectionName"), 5);
    // The id is text for the comparisons on the page and is sent as a number: "3" becomes 3. Null
    // is kept apart because `Number(null)` would be 0.
    const values = { name: name.trim(), parentId: parentId === null ? null : Number(parentId) };
    const show = (id: string | number) => onClose({ isSection: true, id: String(id), field: "sectionName" });
    return void sheet.createSection(values).then(show, () => {});
  }

  return (
    <SurfaceCard ref={row} className="tw:flex tw:items-center tw:gap-2">
      <Input
        size="sm"
        className="tw:grow"
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the user has just asked for this row
        autoFocus
        autoComplete="off"
        aria-label={t("placeholderSectionName")}
        placeholder={t("placeholderSectionName")}
        value={name}
        onChange={({ target }) => setName(target.value)}
      />
      <NewRowButtons isSaving={sheet.createSection.isPending} onSave={save} onCancel={() => onClose()} />
    </SurfaceCard>
  );
}

/**
 * `useRowKeys` ignores keys pressed on a button, so Enter on the cancelling button cancels and
 * doesn't save as well.
 */
function NewRowButtons({ isSaving, ...does }: { isSaving: boolean; onSave: () => void; onCancel: () => void }) {
  const { t } = useTranslation("events", { keyPrefix: "budget" });
  return (
    <div className="tw:flex tw:gap-1">
      <Button size="icon-compact" aria-label={t("tooltipSave")} isLoading={isSaving} onClick={does.onSave}>
        <Icon name="check" size={16} />
      </Button>
      <Button size="icon-compact" variant="ghost" aria-label={t("tooltipCancel")} onClick={does.onCancel}>
        <Icon name="cross" size={16} />
      </Button>
    </div>
  );
}
