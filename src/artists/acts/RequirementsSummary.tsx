/*
 * Shows one of an act's requirement lists, with a button on each item that leads on to that list's
 * module. The chosen kind is the only state: the select for narrow screens and the tabs for wider
 * ones both read and set it, and CSS alone decides which is seen, so they stay in step when the
 * window is resized.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { Select } from "@/kit/select/Select";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import type { ArtistBooking } from "../artists";
import { REQUIREMENT_LISTS, type RequirementKind } from "./requirement-lists";

interface RequirementsSummaryProps extends Pick<
  ArtistBooking,
  "technicalRequirements" | "hospitalityRider" | "cateringRequirements"
> {
  /**
   * Gets the kind of the list that is shown and not the item, so all buttons of one list lead to
   * the same place.
   */
  onOpenModule: (module: RequirementKind) => void;
}

/** What an act asks for, one list at a time. */
export function RequirementsSummary({ onOpenModule, ...lists }: RequirementsSummaryProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.requirements" });
  const { inSentence } = useFormat();
  const [kind, setKind] = useState<RequirementKind>("technical");
  const choices = REQUIREMENT_LISTS.map((list) => ({ value: list.kind, label: t(list.kind) }));
  // The select takes a whole option where the tabs take its value. The assertion needs an entry in
  // REQUIREMENT_LISTS for each kind that can be chosen, "technical" included.
  const chosen = choices.find(({ value }) => value === kind)!;
  // The rest of the props is keyed by booking field, and field turns the kind into that key.
  const items = lists[REQUIREMENT_LISTS.find((list) => list.kind === kind)!.field];
  return (
    <Card aria-label={t("summary")} title={t("title")} contentClassName="tw:flex tw:flex-col tw:gap-3">
      <Select
        className="tw:sm:hidden"
        ariaLabel={t("kind")}
        options={choices}
        value={chosen}
        onChange={(option) => option && setKind(option.value)}
      />
      <div className="tw:max-sm:hidden">
        <TabsGroup aria-label={t("kind")} tabs={choices} selectedValue={kind} onChange={setKind} />
      </div>
      {items.length ? (
        <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
          {items.map(({ quantity, item }, index) => (
            <li key={index} className="tw:flex tw:items-center tw:gap-3 tw:py-1.5">
              <Badge text={`${quantity}×`} />
              <span className="tw:min-w-0 tw:grow tw:truncate">{item}</span>
              <Button
                variant="transparent"
                size="icon-compact"
                aria-label={t("view", { item })}
                startIcon={<Icon name="chevron-right" />}
                onClick={() => onOpenModule(kind)}
              />
            </li>
          ))}
        </ul>
      ) : (
        <p className="tw:text-ink-soft">{t("none", { kind: inSentence(chosen.label) })}</p>
      )}
    </Card>
  );
}
