/*
 * Renders the company section of a trader's details, as plain text for a viewer and as a picker
 * for someone who may manage the trader. The picker takes its choices from the organisations
 * collection and writes the chosen one to the trader through the traders collection. A choice is
 * saved as soon as it is picked, with no submit step in between.
 */
import { organisations as organisationList } from "@/people/organisations";
import { Select } from "@/kit/select/Select";
import { useCollection } from "@/workspace/useCollection";
import { Part } from "@/kit/layout/Part";
import { traders, type Trader } from "../traders";
import { useTraderLabels } from "../useTraderLabels";

interface TraderCompanyProps {
  trader: Trader;
  canManage: boolean;
}

/** The outside team that a trader belongs to. */
export function TraderCompany({ trader, canManage }: TraderCompanyProps) {
  const { t } = useTraderLabels();
  return (
    <Part title={t("company.title")}>
      {canManage ? <CompanyPicker trader={trader} /> : <p>{trader.company?.name ?? t("company.none")}</p>}
    </Part>
  );
}

function CompanyPicker({ trader }: { trader: Trader }) {
  const { t } = useTraderLabels();
  const { rows } = useCollection(organisationList);
  const { change } = useCollection(traders);
  const { company } = trader;
  // The trader's current company is left out here and added back below, so it appears exactly once
  // and stays selectable even when it is archived.
  const offered = rows
    .filter(({ archived, id }) => !archived && id !== company?.id)
    .map(({ id, name }) => ({ id, name }));
  const teams = company ? [...offered, company] : offered;
  // The empty value matches no team id, so picking this option saves the company as null.
  const none = { value: "", label: t("company.none") };
  const options = [none, ...teams.map(({ id, name }) => ({ value: id, label: name }))];
  return (
    <>
      <p className="tw:text-sm tw:text-ink-soft">{t("company.hint")}</p>
      <Select
        className="tw:w-72 tw:max-w-full"
        ariaLabel={t("company.label")}
        options={options}
        value={options.find(({ value }) => value === (company?.id ?? "")) ?? none}
        onChange={(option) => void change(trader, { company: teams.find(({ id }) => id === option?.value) ?? null })}
      />
    </>
  );
}
