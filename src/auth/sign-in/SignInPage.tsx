/*
 * Picks the sign-in by domain: either partner flag brings the partner's page, loaded on demand,
 * and otherwise the password sign-in gets the router's values as props.
 */
import { useLocation, useNavigate } from "react-router";
import { useAppSelector } from "@/kernel/store/store";
import { lazyPart } from "@/kit/lazy-part";
import { PasswordSignIn } from "./PasswordSignIn";

const PartnerSignIn = lazyPart(async () => (await import("./PartnerSignIn")).PartnerSignIn);

export function SignInPage() {
  const { search, state } = useLocation();
  const navigate = useNavigate();
  const isPartner = useAppSelector(({ shared }) => shared.isVlDomain || shared.isQhDomain);
  if (isPartner) return <PartnerSignIn />;
  return <PasswordSignIn search={search} state={state} navigate={navigate} />;
}
