/** The system's own font, as the toolkit names it in a browser. */
export const WEB_FONT = '-apple-system,BlinkMacSystemFont,"Segoe UI",Roboto,Helvetica,Arial,sans-serif';
