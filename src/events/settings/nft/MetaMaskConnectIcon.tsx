/*
 * Offers a button that takes an account from the MetaMask browser wallet. The wallet is looked up
 * at each render, and a click asks it for accounts and hands the first one to `onConnect`.
 */
import { useTranslation } from "react-i18next";
import { asset } from "@/kernel/asset";
import { Button } from "@/kit/actions/Button";

interface EthereumProvider {
  isMetaMask?: boolean;
  request: (call: { method: string }) => Promise<string[]>;
}

/**
 * Other wallets can also provide `window.ethereum`, so its presence alone isn't enough and the
 * flag is checked too.
 */
function metaMaskWallet(): EthereumProvider | undefined {
  const { ethereum } = window as { ethereum?: EthereumProvider };
  return ethereum?.isMetaMask ? ethereum : undefined;
}

/** Asks the browser's wallet for its first account. Nothing is drawn without that wallet. */
export function MetaMaskConnectIcon({ onConnect }: { onConnect: (account: string) => void }) {
  const { t } = useTranslation("events");
  const wallet = metaMaskWallet();
  if (!wallet) return null;
  // An empty list of accounts leaves `account` undefined, and `onConnect` isn't called.
  const connect = () =>
    wallet.request({ method: "eth_requestAccounts" }).then(
      ([account]) => account && onConnect(account),
      // The wallet has told the user itself.
      () => {},
    );
  return (
    <Button
      variant="tertiary"
      size="sm"
      fitContent
      startIcon={<img src={asset("/resources/images/icon-metamask.png")} alt="MetaMask" aria-hidden width={16} />}
      onClick={connect}
    >
      {t("nft.connect")}
    </Button>
  );
}
