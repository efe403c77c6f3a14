// Key and chain libraries look for crypto.getRandomValues when they load: import this module first.
import 'react-native-get-random-values';
