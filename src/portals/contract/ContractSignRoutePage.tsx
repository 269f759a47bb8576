/*
 * Lets the other party open a contract by link, read it and sign or decline it. The route's token
 * selects the query, and `TokenPage` hands the loaded page to `Signing`, which joins the header
 * and the card to the signing actions.
 */
import { useParams } from "react-router";
import { useContractsLabels } from "@/artists/useContractsLabels";
import { PublicHeader } from "../PublicFrame";
import { TokenPage } from "../TokenPage";
import { contractLinkQuery, useContractSigningActions, type SigningPage } from "./contract-link";
import { ContractSigningCard } from "./ContractSigningCard";

/** The other party reads a contract, and signs or declines it. */
export function ContractSignRoutePage() {
  const { t } = useContractsLabels();
  const { token = "" } = useParams();
  return (
    <TokenPage
      link={contractLinkQuery(token)}
      width={760}
      closedIcon="link"
      texts={{
        loading: t("signing.loading"),
        failed: [t("signing.loadFailed")],
        notFound: [t("signing.closed.not_found.title"), t("signing.closed.not_found.body")],
        // The state is part of the key, so a state `x` needs its texts under `signing.closed.x`.
        // Without an organiser the body that names nobody is used.
        closed: ({ state, organiser, event }) => [
          t(`signing.closed.${state}.title`),
          organiser
            ? t(`signing.closed.${state}.bodyNamed`, { organiser: organiser.name, event: event?.name })
            : t(`signing.closed.${state}.body`),
        ],
      }}
    >
      {(page) => <Signing token={token} page={page} />}
    </TokenPage>
  );
}

/**
 * The organiser may be missing and is then named by an empty string, while the event and the
 * contract are expected to be there.
 */
function Signing({ token, page: { organiser, event, contract } }: { token: string; page: SigningPage }) {
  const { t, date } = useContractsLabels();
  // `sign` and `decline` are called directly, so that their promises reach the card, which has to
  // notice a failed signing. The download is begun with `start` and followed through `isPending`.
  const { sign, decline, signedCopy } = useContractSigningActions(token);
  const organiserName = organiser?.name ?? "";
  return (
    <>
      <PublicHeader
        organiser={organiser}
        title={t("signing.title", { organiser: organiserName })}
        facts={[event.name, event.date && date(event.date), event.venueName]}
      >
        {contract.canSign && <p>{t("signing.intro")}</p>}
      </PublicHeader>
      <ContractSigningCard
        contract={contract}
        organiserName={organiserName}
        isDownloading={signedCopy.isPending}
        onSign={(signing) => sign({ contract, ...signing })}
        onDecline={(reason) => decline({ contract, reason })}
        onDownload={() => signedCopy.start(contract)}
      />
      <footer className="tw:mt-auto tw:text-sm tw:text-ink-soft">{t("signing.footer")}</footer>
    </>
  );
}
