import { CredentialsCard } from "./CredentialsCard";
import { PassTypesCard } from "./PassTypesCard";
import { ZonesCard } from "./ZonesCard";

/** What passes are made of: their types, the zones that these open, and what their holders wear. */
export const PassSetup = () => (
  <>
    <PassTypesCard />
    <ZonesCard />
    <CredentialsCard />
  </>
);
