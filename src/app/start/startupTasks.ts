export { animationRegistry } from '@/app/start/tasks/animations';
export { updateMode } from '@/app/start/tasks/biometricMode';
export { bitcoinPaths, verifyIdentityBtcWalletExist } from '@/app/start/tasks/bitcoinPaths';
export { dappBlacklist } from '@/app/start/tasks/dappBlacklist';
export { closeQuiz, goQuizPage, quiz } from '@/app/start/tasks/quiz';
export { TOS_IN_REVIEW, updateTerms } from '@/app/start/tasks/terms';
