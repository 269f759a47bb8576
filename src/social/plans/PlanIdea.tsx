/*
 * Renders one idea of a plan as a list item: its day, phase and media kind, its texts and files,
 * and the controls to act on it. It holds no state and writes nothing itself; changes go up
 * through the callbacks, and the parent reports a running write back through `isBusy`. Writing a
 * post is the exception in kind: the idea and its plan are turned into first values for the
 * composer. On an archived plan the buttons disappear and the status can be read but not changed.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Chip } from "@/kit/badges/Chip";
import { NamedItem } from "@/kit/layout/NamedItem";
import { Select } from "@/kit/select/Select";
import type { PostComposerProps } from "../publish/composer/PostComposer";
import { CONTENT_PLAN_ITEM_STATUSES, type ContentPlanDetail, type ContentPlanItem } from "./content-plan";
import { postOfIdea } from "./post-of-idea";

interface PlanIdeaProps {
  item: ContentPlanItem;
  /**
   * Needed beside the item because the item names its files by id only; their titles, and whether
   * the plan is archived, come from here.
   */
  plan: ContentPlanDetail;
  /**
   * Blocks editing, deleting and the status select. Writing a post stays possible, as it only
   * opens the composer.
   */
  isBusy: boolean;
  /**
   * Not called when the current status is chosen again or when the select reports no option, so
   * each call stands for a real change.
   */
  onChangeStatus: (status: ContentPlanItem["status"]) => void;
  onEdit: () => void;
  onDelete: () => void;
  compose: (composer: Pick<PostComposerProps, "initialValues">) => void;
}

export function PlanIdea({ item, plan, isBusy, onChangeStatus, onEdit, onDelete, compose }: PlanIdeaProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan" });
  // The names of media kinds live with the composer's texts, outside the "plan" prefix, hence a
  // second translator.
  const { t: kindName } = useTranslation("socialPublish", { keyPrefix: "composer.mediaKinds" });
  const format = useFormat();
  const isArchived = plan.status === "archived";
  // The select's value is looked up in this same array, so it is one of the offered options and
  // not a lookalike object.
  const statuses = CONTENT_PLAN_ITEM_STATUSES.map((value) => ({ value, label: t(`statuses.${value}`) }));
  // Keeps the plan's order, not the item's: with plan files 4, 7, 9 and item ids [9, 4], the chips
  // read 4, 9. An id that the plan doesn't list shows no chip.
  const assets = plan.assets.filter(({ id }) => item.assetIds.includes(id));
  return (
    <NamedItem
      as="li"
      aria-label={item.title}
      className="tw:grid tw:gap-x-6 tw:gap-y-3 tw:border-line tw:p-4 tw:not-first:border-t tw:md:grid-cols-[110px_1fr_150px] tw:md:px-5"
    >
      <div className="tw:flex tw:flex-wrap tw:items-start tw:gap-x-2 tw:gap-y-1 tw:text-sm tw:text-ink-soft tw:md:flex-col">
        <span className="tw:font-medium tw:text-ink">
          {format.day(item.plannedOn, { month: "short", day: "numeric" })}
        </span>
        <span>{t(`phases.${item.phase}`)}</span>
        <Badge size="small" variant="silver" text={kindName(item.mediaKind)} />
      </div>
      <div className="tw:flex tw:min-w-0 tw:flex-col tw:items-start tw:gap-1 tw:wrap-anywhere">
        <h3 className="tw:text-base tw:font-medium">{item.title}</h3>
        <p className="tw:whitespace-pre-line">{item.concept}</p>
        {item.captionDirection && (
          <p className="tw:text-sm tw:whitespace-pre-line tw:text-ink-soft">{item.captionDirection}</p>
        )}
        <p className="tw:text-sm tw:text-ink-soft">
          {item.assignee ? t("context.assignedTo", { name: item.assignee.displayName }) : t("unassigned")}
        </p>
        {assets.length > 0 && (
          <div className="tw:mt-1 tw:flex tw:max-w-full tw:flex-wrap tw:gap-1.5">
            {assets.map(({ id, title }) => (
              <Chip key={id} size="sm" text={title} />
            ))}
          </div>
        )}
        {!isArchived && (
          <div className="tw:mt-2 tw:flex tw:flex-wrap tw:gap-2">
            <Button variant="tertiary" size="sm" onClick={() => compose({ initialValues: postOfIdea(item, plan) })}>
              {t("writePost")}
            </Button>
            <Button variant="ghost" size="sm" disabled={isBusy} onClick={onEdit}>
              {t("editIdea")}
            </Button>
            <Button variant="ghost" size="sm" disabled={isBusy} onClick={onDelete}>
              {t("deleteIdea")}
            </Button>
          </div>
        )}
      </div>
      <Select
        className="tw:self-start"
        ariaLabel={t("changeStatus", { title: item.title, status: t(`statuses.${item.status}`) })}
        options={statuses}
        value={statuses.find(({ value }) => value === item.status)}
        disabled={isArchived || isBusy}
        onChange={(option) => option && option.value !== item.status && onChangeStatus(option.value)}
      />
    </NamedItem>
  );
}
