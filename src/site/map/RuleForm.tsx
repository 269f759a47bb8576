/*
 * Lets the user correct the kind and the details of a placement rule, with the rule's original
 * text quoted above the fields. The stored params are flattened into plain form values, and the
 * chosen kind decides which fields are shown. On submit the values are converted back into the
 * params that this kind needs, and kind and params are sent together as one change.
 */
import { layOver } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MultiSelectField, NumberField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import type { SiteMapData } from "../site-map";
import { RULE_KINDS, useSiteMapActions, type SitePlanRule } from "./site-plan";
import type { SitePlanLabelContext } from "./site-plan-texts";

/**
 * One flat shape for the fields of every kind, so switching the kind in the form needs no other
 * set of values. Lists of words are held as one text, and ids as strings, until the rule is sent.
 */
interface RuleValues {
  kind: string;
  traders: string;
  others: string;
  items: string[];
  metres: number | null;
  zoneId: string;
  max: number | null;
  amps: number | null;
}

/**
 * Splits at any run of spaces, commas or semicolons: "pizza; coffee, tea" gives pizza, coffee and
 * tea. A name of two words such as "ice cream" becomes two entries, and blank input gives an empty
 * list because the empty pieces are filtered out.
 */
const wordsOf = (entered: string) => ({ words: entered.split(/[\s,;]+/).filter(Boolean) });

/** A rule as the server keeps it, with what its kind needs. */
function buildSitePlanRuleParams(values: RuleValues): object {
  const { kind, metres, max, amps } = values;
  const [traders, others] = [wordsOf(values.traders), wordsOf(values.others)];
  // The selects work with string ids, while the params carry numbers: "12" is sent as 12.
  const items = values.items.map(Number);
  // A blank zone turns into 0 here. That does no harm for kinds without a zone, since their cases
  // leave zone_id out; the two that send it have a required zone field in the form.
  const zone_id = Number(values.zoneId);
  // Picks the params by kind, so leftovers of another kind are dropped. A rule changed from
  // keep_apart to keep_clear sends its items and neither the words nor the metres it had before.
  switch (kind) {
    case "keep_apart":
      return { traders, others, metres };
    case "keep_near":
      return { traders, items, metres };
    case "zone_cap":
      return { zone_id, traders, max };
    case "keep_clear":
      return { items };
    case "power_supply":
      return { zone_id, amps };
    default:
      return {};
  }
}

interface RuleFormProps {
  eventId: string;
  rule: SitePlanRule;
  data: SiteMapData;
  context: SitePlanLabelContext;
  onClose: () => void;
}

/** Corrects how Orin has read a rule. */
export function RuleForm({ eventId, rule, data, context: { t }, onClose }: RuleFormProps) {
  const { changeRule } = useSiteMapActions(eventId);
  const { traders, others, items, metres, zoneId, max, amps } = rule.params;
  // Words are joined with a comma and a space, which wordsOf splits again on submit, so an
  // untouched field gives back the same words as long as none contains a separator itself.
  const initialValues: RuleValues = {
    kind: rule.kind,
    traders: traders.words.join(", "),
    others: others.words.join(", "),
    items,
    metres,
    zoneId: zoneId ?? "",
    max,
    amps,
  };
  const optionsOf = (places: SiteMapData["items"]) => places.map(({ id, name }) => ({ value: id, label: name }));
  // A zone has to be an item of the kind "area", whereas the field for places offers every item on
  // the map.
  const zones = optionsOf(data.items.filter(({ kind }) => kind === "area"));

  return (
    <FormDialog
      title={t("edit.title")}
      draftPlace={`map-rule/${rule.id}`}
      initialValues={initialValues}
      onSubmit={(typed, { saved }) => {
        // The merged result is used in full, not just the changed fields, because the params are
        // built anew and would otherwise lack what the user left alone.
        const values = layOver(initialValues, saved, typed);
        return changeRule({ rule, change: { kind: values.kind, params: buildSitePlanRuleParams(values) } });
      }}
      onClose={onClose}
    >
      {({ values: { kind } }) => {
        // Runs on each render with the kind currently selected, so the fields follow the select
        // before anything is saved. For "zone_cap" this shows traders, zone and maximum, with
        // traders optional; for "keep_near" it shows traders, places and distance, with traders
        // required.
        const isOf = (...kinds: (typeof RULE_KINDS)[number][]) => kinds.some((each) => each === kind);
        return (
          <>
            <p className="tw:text-ink-soft">
              <q>{rule.text}</q>
            </p>
            <SelectField
              name="kind"
              label={t("edit.kind")}
              required
              options={RULE_KINDS.map((value) => ({ value, label: t(`kinds.${value}`) }))}
            />
            {isOf("keep_apart", "keep_near", "zone_cap") && (
              <TextField
                name="traders"
                label={t("edit.traders")}
                hint={t(isOf("zone_cap") ? "edit.anyTradersHint" : "edit.tradersHint")}
                required={!isOf("zone_cap")}
              />
            )}
            {isOf("keep_apart") && <TextField name="others" label={t("edit.others")} hint={t("edit.othersHint")} />}
            {isOf("keep_near", "keep_clear") && (
              <MultiSelectField name="items" label={t("edit.places")} required options={optionsOf(data.items)} />
            )}
            {isOf("zone_cap", "power_supply") && (
              <SelectField name="zoneId" label={t("edit.zone")} required options={zones} />
            )}
            {isOf("keep_apart", "keep_near") && <NumberField name="metres" label={t("edit.distance")} decimals={1} />}
            {isOf("zone_cap") && <NumberField name="max" label={t("edit.max")} required />}
            {isOf("power_supply") && <NumberField name="amps" label={t("edit.amps")} required />}
          </>
        );
      }}
    </FormDialog>
  );
}
