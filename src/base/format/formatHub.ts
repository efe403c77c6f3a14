/** All number and text formatting of the app. */
