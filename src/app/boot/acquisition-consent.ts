// Runs in the boot page's head as /resources/js/acquisition-consent.js, before any of the dashboard's own code.
import { startAcquisitionConsent } from "../../kernel/acquisition/consent";
import { isLinkPage } from "../../kernel/link-pages";

if (!isLinkPage(location.pathname)) startAcquisitionConsent(window);
