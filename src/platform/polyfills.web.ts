// Brings what loads the other scripts.
import 'expo';
