/*
 * Lists who has signed an NDA, what it covers and whether it still holds, and lets an active one
 * be ended early. Ending and deleting are different: ending stamps the record with a time and
 * keeps it in the list, while deleting goes through the removal that ListSection offers. The state
 * is worked out by ndaStateOf wherever it is needed, so the menu, the sorting and the badge agree.
 */
import { useTranslation } from "react-i18next";
import { programmingItems } from "@/artists/programming-items";
import { useColumn } from "@/kernel/lists/columns";
import { notifySuccess } from "@/kernel/store/notices";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { NotedCell } from "@/kit/table/NotedCell";
import { ListSection } from "../ListSection";
import { ndaSignatures, ndaStateOf, type NdaSignature } from "../nda-signatures";
import { useCollection } from "../useCollection";
import { NdaForm } from "./NdaForm";

export function NdaSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "nda" });
  const { change } = useCollection(ndaSignatures);
  const { data: items } = useCollection(programmingItems);
  const column = useColumn<NdaSignature>();
  const question = useConfirm();

  // Asks first, and changes nothing if the user declines. The record stays, with the moment of
  // ending taken from the browser's clock and written in UTC.
  async function revoke(signature: NdaSignature) {
    const isSure = await question.confirm({
      title: t("revokeTitle"),
      message: t("revokeMessage", { name: signature.personName }),
      confirmLabel: t("revoke"),
      tone: "danger",
    });
    // The empty second handler keeps a failed change from ending as an unhandled rejection; the
    // success notice is then left out.
    if (isSure)
      change(signature, { revokedAt: new Date().toISOString() }).then(
        () => notifySuccess(t("revokeDone")),
        () => {},
      );
  }

  // The question's dialog has to be rendered as a child here, or revoke would wait for an answer
  // that nobody can give. The step to end an NDA is offered only while it is active.
  return (
    <ListSection
      of={ndaSignatures}
      title={t("title")}
      subtitle={t("subtitle")}
      empty={{ iconName: "lock", title: t("emptyTitle"), hint: t("emptyBody") }}
      add={t("add")}
      form={(signature, { onClose }) => <NdaForm signature={signature} onClose={onClose} />}
      stepsOf={(signature) => [
        ndaStateOf(signature) === "active" && { label: t("revoke"), onClick: () => void revoke(signature) },
      ]}
      removal={({ personName }) => ({
        title: t("deleteTitle"),
        message: t("deleteMessage", { name: personName }),
        notice: t("deleteDone"),
      })}
      columns={[
        {
          key: "personName",
          title: t("person"),
          sortable: true,
          width: "minmax(200px, 3fr)",
          render: ({ personName, organisation }) => (
            <NotedCell notes={organisation}>
              <span className="tw:font-medium tw:text-ink">{personName}</span>
            </NotedCell>
          ),
        },
        {
          key: "programmingItemId",
          title: t("covers"),
          width: "minmax(170px, 2fr)",
          // No id means the whole event. While the programme is still loading the cell stays
          // empty, since saying "removed" would be wrong for an item that is just not there yet.
          render({ programmingItemId }) {
            if (!programmingItemId) return t("wholeEvent");
            return items && (items.find(({ id }) => id === programmingItemId)?.title ?? t("itemRemoved"));
          },
        },
        column.venueDay("signedOn", t("signedOn")),
        column.venueDay("expiresOn", t("expiresOn")),
        {
          key: "state",
          title: t("state"),
          sortable: true,
          isMobileSummary: true,
          value: ndaStateOf,
          render: (signature) => <StatusBadge status={ndaStateOf(signature)} texts="eventManagement:nda.states" />,
        },
      ]}
    >
      {question.dialog}
    </ListSection>
  );
}
