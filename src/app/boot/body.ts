// Runs in the boot page's body, right after the loader's own element.
import { isLinkPage } from "../../kernel/link-pages";
import { startBootLoader } from "./boot-loader";
import { bootTips } from "./tips";

Object.assign(window, { __KS_BOOT_TIPS__: bootTips });
// The tips speak to organisers.
startBootLoader(isLinkPage(location.pathname) ? {} : bootTips);
